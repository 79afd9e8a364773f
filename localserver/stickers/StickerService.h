#pragma once

#include "core/Time.h"
#include "protocol/rooms/RoomReaction.h"

#include <QHash>
#include <QObject>
#include <QRandomGenerator>

namespace Dravelin::Local {

struct Account;
class GameServers;
class Peer;
class Room;
class Services;

/// Lets people throw stickers of the packs that they own at the tables. Simulated members throw some too: in a lobby
/// now and then, in a game along with their likes.
class StickerService : public QObject {
public:
    /// Between two stickers of one account.
    static constexpr double PauseSeconds = 3;

    explicit StickerService(Services& services);

    /// Everybody in the room sees it.
    void Throw(Room& room, int seat, int pack, const QString& sticker);

private:
    void Receive(Room& room, Peer& peer, const QString& encoded);
    /// What becomes of the sticker.
    QString Outcome(Room& room, Peer& peer, const RoomReactionPacket& request);
    void ThrowAny(Room& room, int seat);
    void EnlivenLobbies();

    GameServers& m_servers;
    QHash<const Account*, double> m_lastThrows;
    QRandomGenerator m_random{1};
    Timer m_next;
};

} // namespace Dravelin::Local
