#pragma once

#include "core/Task.h"
#include "ui/dialogs/AnswerDialog.h"

namespace Dravelin {

/// Asks for the number of a page.
class UiPageDialog : public AnswerDialog {
    Q_OBJECT
    ELEMENT_AS(number, Number)
    ELEMENT_AS(error, Error)

public:
    static constexpr int LastPage = 10000;

    static Task<std::optional<int>> Ask(Component* owner, int page, Validity valid, CancellationToken token = {});
    /// A whole number in the digits of any script, brought into 1..LastPage.
    static std::optional<int> TryPage(const QString& input);

    Q_INVOKABLE void Submit();
    void Dismiss() override { Close(std::nullopt); }

private:
    void Close(std::optional<int> page);

    Completion<std::optional<int>> completion;
};

} // namespace Dravelin
