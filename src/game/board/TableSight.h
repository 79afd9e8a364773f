#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Gives the player the sight of the table when something there is for them. Stands on the game's page.
class TableSight : public Component {
    Q_OBJECT
    SCENE_INSTANCE(TableSight, instance)
    /// Where the game's offers lie, and where whoever has the floor sits.
    ELEMENT(tray)
    ELEMENT(spot)
    /// A panel stands between the seats. What is told there has to be read elsewhere meanwhile.
    SHOWN_VALUE(bool, hasPanel, false)
    /// Presses were just now meant for what lay over the table, and count for nothing.
    SHOWN_VALUE(bool, isGuarded, false)

public:
    /// For every panel, whenever it comes or goes. One that comes uncovers the table, and calls the player if it `asks`
    /// something.
    Q_INVOKABLE void SetPanel(QQuickItem* panel, bool isOpen, bool asks);
    /// What the player reads at the table makes way.
    Q_INVOKABLE void Uncover();
    /// The game waits for the player, often for seconds only. Pages that lie over the table close, too; over what stays
    /// open, such as a chat, a notice tells the player. Whoever offers the player something new without a panel, such
    /// as a token in the tray, calls this.
    void Call();

signals:
    void needed();

private:
    Routine NoticeCall();
    bool IsCovered() const;

    QList<QPointer<QQuickItem>> m_panels;
    RoutineHandle m_notice;
    Timer m_guard;
};

} // namespace Dravelin
