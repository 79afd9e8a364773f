#pragma once

#include "core/Time.h"
#include "engine/scene/Elements.h"

namespace Dravelin {

/// The newest text that went from an entry field to the room. The room may refuse it, without naming it, or the link is
/// lost before it arrives; then the player has it back.
class SentText {
public:
    /// A link that stands still has ended by then. Whatever the room refuses later is something else.
    static constexpr double AnswerSeconds = 20;

    void TakeFrom(QQuickItem* field) {
        m_text = textOf(field);
        setText(field, {});
        m_answerLimit.Start(AnswerSeconds, [this] { m_text.clear(); });
    }
    /// Unless something was typed there since.
    void GiveBackTo(QQuickItem* field) {
        if (const QString text = std::exchange(m_text, {}); textOf(field).isEmpty())
            setText(field, text);
    }
    /// The room has taken it, or is another one.
    void Forget() { m_text.clear(); }

private:
    QString m_text;
    Timer m_answerLimit;
};

} // namespace Dravelin
