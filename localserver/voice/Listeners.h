#pragma once

#include "localserver/rooms/Room.h"

namespace Dravelin::Local {

/// Who may listen in a room right now: whoever has a place there, and the administrators to whom it grants listening
/// without one.
class Listeners {
public:
    explicit Listeners(Room& room);

    /// The ear that the peer listens with. It has no id for one who may not listen.
    Room::Ear EarOf(const Peer& peer) const;
    /// Whether somebody listens with that ear.
    bool Has(const Room::Ear& ear) const;
    /// The ear that was granted with that token.
    std::optional<Room::Ear> Find(int id, QByteArrayView token) const;
    /// Whether an administrator is at the room without a place.
    bool HasVisitingAdministrator() const;

private:
    struct Grant {
        QString requestId;
        QString token;
        Room::Ear ear;
        Timer expiry;
    };

    void Answer(Peer& peer, const RoomMessage& request);
    const Grant& Renew(const Peer& peer, const QString& requestId, bool hearsAll);
    void EndStale();

    Room& m_room;
    std::map<const Peer*, Grant> m_grants;
    int m_grantCount = 0;
};

} // namespace Dravelin::Local
