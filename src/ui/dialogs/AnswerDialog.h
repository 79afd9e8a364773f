#pragma once

#include "core/Cancellation.h"
#include "engine/scene/Component.h"

#include <optional>

namespace Dravelin {

/// A dialog over the whole scene that answers once and then destroys itself. It gives the negative answer when it is
/// hidden, its token is cancelled or its asker's context ends.
class AnswerDialog : public Component {
    Q_OBJECT

public:
    using Validity = std::function<bool()>;

    /// Closes with the negative answer.
    Q_INVOKABLE virtual void Dismiss() = 0;

protected:
    static bool MayAsk(const Component* owner, const Validity& isCurrent, const CancellationToken& token);
    /// The root of a new copy of the template, in front of the scene; none if the template is missing.
    static QQuickItem* Present(const QString& path);

    void Watch(Validity isCurrent, const CancellationToken& token);
    /// An error inside the asker's callback counts as no.
    bool IsCurrent() const;
    void Remove();

    void OnFrame() override;
    void OnHidden() override { Dismiss(); }

private:
    Validity current;
    std::optional<CancellationRegistration> cancellation;
    bool completed = false;
};

} // namespace Dravelin
