#pragma once

#include "engine/scene/Component.h"
#include "protocol/rooms/RoomDefenation.h"

#include <QAbstractListModel>

namespace Dravelin {

/// As many rows as are listed, and nothing more. It grows and shrinks at its end only, so its view never scrolls by
/// itself.
class RoomRows : public QAbstractListModel {
public:
    using QAbstractListModel::QAbstractListModel;

    void Resize(int count);
    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : m_count; }
    QVariant data(const QModelIndex&, int) const override { return {}; }

private:
    int m_count = 0;
};

/// The controller of the room list page. Only the rows in sight exist; each RoomItem fetches its own room.
class RoomList : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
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
    /// Null for a row that does not exist.
    const RoomDefenation* RoomAt(int row) const;
    QAbstractItemModel* Rows() const { return m_rows; }

    /// Asks for the rooms again, or opens the lobby link again when it has given up.
    Q_INVOKABLE void Refresh();

signals:
    void drawn();

protected:
    void OnCreated() override;
    void OnShown() override;

private:
    void ShowLinkState();

    RoomRows* m_rows = new RoomRows(this);
    QList<RoomDefenation> m_rooms;
    QList<int> m_order;
    /// Orders rooms of equal score. It is fresh at every opening and every refresh that the player asks for, but not at
    /// the server's own updates, which would shuffle the rows under the finger.
    size_t m_lots = 0;
};

} // namespace Dravelin
