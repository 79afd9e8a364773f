#pragma once

#include "core/Task.h"
#include "ui/dialogs/AnswerDialog.h"

namespace Dravelin {

/// The yes/no question of the newer screens; at most one is visible.
class UiConfirmation : public AnswerDialog {
    Q_OBJECT
    ELEMENT_AS(title, Title)
    ELEMENT_AS(message, Message)

public:
    /// True only for a yes given while `isCurrent` still holds.
    static Task<bool> Ask(Component* owner, QString title, QString message, Validity isCurrent,
                          CancellationToken token = {});
    static bool IsVisible() { return active && active->IsActive(); }

    Q_INVOKABLE void Finish(bool result);
    void Dismiss() override { Finish(false); }

private:
    static inline QPointer<UiConfirmation> active;
    Completion<bool> answer;
};

} // namespace Dravelin
