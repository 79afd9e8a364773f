#pragma once

#include "engine/scene/Component.h"
#include "protocol/rooms/RoomDefenation.h"
#include "ui/lists/VirtualRows.h"

namespace Dravelin {

/// The controller of the room list page.
class RoomList : public Component {
    Q_OBJECT
    Q_PROPERTY(Dravelin::VirtualRows* rows READ Rows CONSTANT)
    SHOWN_VALUE(QString, serverName, {})
    SHOWN_VALUE(bool, isLoading, false)
    SHOWN_VALUE(bool, isReconnecting, false)
    SHOWN_VALUE(bool, hasFailed, false)
    /// Whether the server has any, whatever the filters leave of them.
    SHOWN_VALUE(bool, hasRooms, false)

public:
    /// The places in `rooms` of those that pass the filters, in the order that the player has chosen. On a server
    /// without such orders: the player's own first, then by score, then by chance.
    QList<int> Arrange(const QList<RoomDefenation>& rooms) const;

    /// While the page is hidden this waits until it is shown.
    void DrawRooms();
    void Draw(const QList<RoomDefenation>& rooms, const QList<int>& order);
    /// The rooms of the rows.
    const QList<RoomDefenation>& Listed() const { return m_listed; }
    VirtualRows* Rows() { return &m_rows; }

    /// Asks for the rooms again, or opens the lobby link again when it has given up.
    Q_INVOKABLE void Refresh();

protected:
    void OnCreated() override;
    void OnShown() override;

private:
    void ShowLinkState();

    VirtualRows m_rows;
    QList<RoomDefenation> m_listed;
    /// Orders rooms of equal score. It is fresh at every opening and every refresh that the player asks for, but not at
    /// the server's own updates, which would shuffle the rows under the finger.
    size_t m_lots = 0;
};

} // namespace Dravelin
