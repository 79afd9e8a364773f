/*
 * Answers sticker requests in game rooms and lets simulated members throw stickers too. The
 * constructor hooks into each room as it opens. A player's request is decoded in Receive and
 * judged in Outcome; the sender gets a receipt, and a good one goes on to Throw, which tells the
 * room. Simulated members come in through ThrowAny instead, after a like or on the timer of
 * EnlivenLobbies.
 */
#include "localserver/stickers/StickerService.h"

#include "account/ShopCatalogPolicy.h"
#include "core/Files.h"
#include "localserver/customization/ShopStock.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "localserver/service/Services.h"
#include "protocol/messages/MessageGame.h"

#include <QDir>

namespace Dravelin::Local {

namespace {

/// Their keys in asset delivery; none for a pack that there is not.
QStringList StickersOf(int pack) {
    // A missing folder lists no files, so the result is empty. The key drops the file's ending:
    // 7.png in pack 2 becomes sticker/2/7.
    QStringList keys;
    for (const QString& file :
         QDir(QString("%1/delivered/sticker/%2").arg(ArtFolder()).arg(pack)).entryList(QDir::Files))
        keys.append(QString("sticker/%1/%2").arg(pack).arg(QFileInfo(file).baseName()));
    return keys;
}

} // namespace

StickerService::StickerService(Services& services) : m_servers(services.Get<GameServers>()) {
    connect(&m_servers, &GameServers::roomOpened, this, [this](Room& room) {
        room.Answer(MessageType::RoomReaction, [this, &room](Peer& peer, const RoomMessage& request) {
            Receive(room, peer, request.Text(0));
            return true;
        });
        connect(&room, &Room::told, this, [this, &room](int id, const QString& command) {
            QStringList Params;
            // Params is filled by this call and read only when the command is a like told to
            // everybody, where its first entry is taken as a seat.
            const bool isLike = MessageGame::TranslateMessage(command, Params) == MessageGameType::Like;
            const Room::Member* member = isLike && id == Room::Everybody ? room.MemberAt(Params[0].toInt()) : nullptr;
            // About one like in three is followed by a sticker from the member at that seat, if
            // that member is simulated.
            if (member && member->IsSimulated() && m_random.bounded(3) == 0)
                ThrowAny(room, member->user.IdInRoom);
        });
    });
    EnlivenLobbies();
}

void StickerService::Receive(Room& room, Peer& peer, const QString& encoded) {
    RoomReactionPacket packet;
    try {
        packet = RoomReactionWire::Decode(encoded);
    } catch (const JsonError&) {
        // Without a decoded packet there is no request id to answer to, so the request is dropped
        // in silence. So is one that names another room.
        return;
    }
    if (packet.RoomId != room.Plan().record.roomIdentity)
        return;
    const auto answer = [&](const RoomReactionPacket& reply) {
        peer.Send(Message::Create(MessageType::RoomReaction, RoomReactionWire::Encode(reply)));
    };

    if (packet.Operation == "capabilities") {
        answer({.RequestId = packet.RequestId,
                .RoomId = packet.RoomId,
                .Operation = packet.Operation,
                .Code = "Ok",
                .Supported = true});
    } else if (packet.Operation == "send") {
        // Outcome also starts the sender's pause, so it is called once per request. The receipt is
        // sent before the event goes to the room.
        const QString outcome = Outcome(room, peer, packet);
        answer({.RequestId = packet.RequestId, .RoomId = packet.RoomId, .Operation = "receipt", .Code = outcome});
        // MemberKey is set here: Outcome treats a missing one as an empty text, which matches no
        // sticker key, and so never returns "Sent" for it.
        if (outcome == "Sent")
            Throw(room, room.IdOf(peer), packet.PackId, *packet.MemberKey);
    }
}

QString StickerService::Outcome(Room& room, Peer& peer, const RoomReactionPacket& request) {
    // The pause is checked last and noted only on success, so a refused request does not prolong
    // the wait.
    if (!room.MemberAt(room.IdOf(peer)) || room.IsSet(MessageType::LockEmoji))
        return "NotAllowed";
    if (!peer.account->Owns(CustomizationGroup::StickerPack, request.PackId))
        return "NotOwned";
    if (!StickersOf(request.PackId).contains(request.MemberKey.value_or(QString())))
        return "UnknownSticker";
    // Kept by account and not by room, so changing rooms does not shorten the pause. An account
    // without an entry has not thrown yet and need not wait.
    const auto last = m_lastThrows.constFind(peer.account);
    if (last != m_lastThrows.constEnd() && Time::Real() - *last < PauseSeconds)
        return "RateLimited";
    m_lastThrows[peer.account] = Time::Real();
    return "Sent";
}

// The seat must be taken, since its member is used unchecked. Outcome makes sure of that for
// players, and the callers of ThrowAny pass the seat of a member they have just found.
void StickerService::Throw(Room& room, int seat, int pack, const QString& sticker) {
    const RoomReactionPacket event{.RequestId = QUuid::createUuid(),
                                   .RoomId = room.Plan().record.roomIdentity,
                                   .EventId = QUuid::createUuid(),
                                   .Operation = "event",
                                   .Code = "Ok",
                                   .MemberKey = sticker,
                                   .Sender = room.MemberAt(seat)->user.Username,
                                   .PackId = pack,
                                   .Seat = seat};
    room.PassOn(Message::Create(MessageType::RoomReaction, RoomReactionWire::Encode(event)));
}

// Goes past Outcome, so simulated members need not own the pack and have no pause, but a locked
// room still stops them. A pack without files means no sticker this time.
void StickerService::ThrowAny(Room& room, int seat) {
    const QList<int> packs = ItemsOf(CustomizationGroup::StickerPack, {});
    const int pack = packs[m_random.bounded(int(packs.size()))];
    const QStringList stickers = StickersOf(pack);
    if (!stickers.isEmpty() && !room.IsSet(MessageType::LockEmoji))
        Throw(room, seat, pack, stickers[m_random.bounded(int(stickers.size()))]);
}

void StickerService::EnlivenLobbies() {
    constexpr double seconds = 9;
    // Each round ends by starting the next, even when nothing was thrown. IsSimulating is asked
    // anew each time, so switching it takes effect by the next round.
    m_next.Start(seconds, [this] {
        for (Room* room : m_servers.Rooms()) {
            QList<int> seats;
            for (const Room::Member& member : room->Members()) {
                if (member.IsSimulated())
                    seats.append(member.user.IdInRoom);
            }
            // One sticker at most per lobby and round, from a seat picked evenly among the
            // simulated members.
            if (m_servers.IsSimulating() && room->CurrentPhase() == Phase::lobby && !seats.isEmpty())
                ThrowAny(*room, seats[m_random.bounded(int(seats.size()))]);
        }
        EnlivenLobbies();
    });
}

} // namespace Dravelin::Local
