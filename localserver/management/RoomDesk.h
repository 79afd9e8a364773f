#pragma once

#include "core/Time.h"
#include "localserver/rooms/Room.h"
#include "protocol/management/RoomManagement.h"

namespace Dravelin::Local {

/// The management of one room, which owns it: it tells everybody there what that account may do, and carries out the
/// owner's commands in the lobby and the moderators' during a game.
class RoomDesk : public QObject {
public:
    explicit RoomDesk(Room& room);

    /// Said to everybody at the table for a few seconds.
    void Announce(const QString& text);

private:
    using Request = RoomManagement::RoomManagementRequest;
    using State = RoomManagement::RoomManagementState;

    State StateFor(Peer& peer) const;
    /// Nothing to a peer that has not asked for it.
    void Tell(Peer& peer);
    void TellAll();
    /// The room has changed: what was decided on its last state no longer counts.
    void Change();
    void FollowGame();
    void Receive(Peer& peer, const QString& encoded);
    /// The code of why it is refused; empty when it was carried out.
    QString Refusal(Peer& sender, const Request& request);
    QString CarryOut(const Request& request);

    Room& m_room;
    qint64 m_revision = 1;
    /// What a command changes is told after its receipt.
    bool m_isDeciding = false;
    /// The last state's number on each connection.
    QHash<const Peer*, qint64> m_sequences;
    /// The last receipts, newest last, for commands that are repeated.
    QList<RoomManagement::RoomManagementReceipt> m_receipts;

    bool m_areHandsLocked = false;
    QString m_pin;
    std::optional<RoomManagement::RoomManagementNotice> m_notice;
    Timer m_noticeEnd;
};

} // namespace Dravelin::Local
