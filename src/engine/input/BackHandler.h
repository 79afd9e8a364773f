#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Hears Back and Escape. One press goes to one handler: the active one whose element is drawn in front of all others.
///
///     BackHandler { onBack: page.visible = false }
class BackHandler : public Component {
    Q_OBJECT

public:
    /// The one that would hear a press now, if any.
    static BackHandler* Front();
    /// Moves on whenever one is shown.
    static quint64 ShownCount();
    /// Returns whether any handler was there to hear it.
    static bool Press();
    /// Whether keys may go to it: it is shown, and not behind the front handler's element.
    Q_INVOKABLE static bool Reaches(const QQuickItem* item);
    /// Moves the focus on as Tab does, but never to what lies behind the front handler's element. Once that is hidden,
    /// the focus goes back to where it came from.
    static void MoveFocus(bool forward);

signals:
    void back();

protected:
    void OnShown() override;
    void OnHidden() override;

private:
    QPointer<QQuickItem> m_openedFrom;
};

} // namespace Dravelin
