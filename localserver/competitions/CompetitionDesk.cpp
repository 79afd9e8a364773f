/*
 * Passes competition requests from the lobby's and the rooms' links to the handlers registered for
 * their operation, and sends the answers back. Both links go through `Receive`, which counts the
 * request, applies a fault if one is queued and otherwise has `CarryOut` call the handler. The two
 * links differ only in the table they search and in what the handler is given. `Tell` uses the
 * same reply message for news that nobody asked for.
 */
#include "localserver/competitions/CompetitionDesk.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {
namespace {

// Repeats the request's id and operation, so that the client can tell which request is being
// answered.
QString MessageOf(const LobbyRequest& request, const CompetitionDesk::Answer& answer) {
    return Message::Create(MessageType::PublicLobbyReply, LobbyWire::Encode(LobbyReply{.Version = request.Version,
                                                                                       .RequestId = request.RequestId,
                                                                                       .Operation = request.Operation,
                                                                                       .Code = answer.code,
                                                                                       .Data = answer.data}));
}

} // namespace

CompetitionDesk::CompetitionDesk(Services& services)
    : capabilities{
          {"serverId", 1},    {"enabled", true},          {"startEnabled", true},    {"publicEndVersion", 1},
          {"maxPlayers", 16}, {"chairCatalogVersion", 2}, {"officialEnabled", true}, {"officialContractVersion", 1}} {
    // Reads the member when asked, so later changes to `capabilities` show in the next answer.
    Serve("capabilities", [this](const Account&, const LobbyRequest&) { return Answer{.data = capabilities}; });
    auto& games = services.Get<GameServers>();
    games.LobbyServer().Answer(MessageType::PublicLobbyRequest, [this](Peer& peer, const RoomMessage& message) {
        Receive(peer, message.Text(0), [&](const LobbyRequest& request) -> std::optional<Answer> {
            // The table is searched per request, so services may register their operations after
            // the desk has been built.
            const auto handler = m_lobby.constFind(request.Operation);
            return handler != m_lobby.cend() ? std::optional((*handler)(*peer.account, request)) : std::nullopt;
        });
        return true;
    });
    // A room gets its handler when it opens; the desk therefore has to exist before the first room
    // does.
    connect(&games, &GameServers::roomOpened, this, [this](Room& room) {
        room.Answer(MessageType::PublicLobbyRequest, [this, &room](Peer& peer, const RoomMessage& message) {
            Receive(peer, message.Text(0), [&](const LobbyRequest& request) -> std::optional<Answer> {
                const auto handler = m_rooms.constFind(request.Operation);
                return handler != m_rooms.cend() ? std::optional((*handler)(room, peer, request)) : std::nullopt;
            });
            return true;
        });
    });
}

void CompetitionDesk::Receive(Peer& peer, const QString& encoded, const Carrier& carryOut) {
    const auto request = LobbyWire::Decode<LobbyRequest>(encoded);
    if (!isOpen || request.Version != 1)
        return;
    // Counted before any fault applies, but after the check above: requests to a closed desk or of
    // another version are not counted.
    ++m_counts[request.Operation];
    QList<Fault>& faults = m_faults[request.Operation];
    // Each request uses up one queued fault, oldest first. After `SetFault` with `times` 2, the
    // third request is served normally.
    const std::optional<Fault> fault = faults.isEmpty() ? std::nullopt : std::optional(faults.takeFirst());
    const auto is = [&](Fault::Kind kind) { return fault && fault->kind == kind; };
    if (is(Fault::Kind::Dropped))
        return;

    // Late and Lost differ from Dropped in that the handler still runs here and its effects stay.
    const Answer answer = is(Fault::Kind::Answered) ? fault->answer : CarryOut(request, carryOut);
    const QString message = MessageOf(request, answer);
    if (is(Fault::Kind::Late))
        m_lateAnswers.append({&peer, message});
    else if (!is(Fault::Kind::Lost))
        peer.Send(message);
}

// Turns the two expected failures into codes: no handler gives "UnknownOperation", and a body that
// the handler cannot read gives "InvalidRequest". Other exceptions pass through.
CompetitionDesk::Answer CompetitionDesk::CarryOut(const LobbyRequest& request, const Carrier& carryOut) {
    try {
        return carryOut(request).value_or(Answer{"UnknownOperation"});
    } catch (const JsonError&) {
        return {"InvalidRequest"};
    }
}

void CompetitionDesk::Tell(Room& room, const QString& operation, const Json& data) {
    room.Broadcast(MessageOf({.RequestId = QUuid::createUuid(), .Operation = operation}, {.data = data}));
}

void CompetitionDesk::SetFault(const QString& operation, const Fault& fault, int times) {
    m_faults[operation].append(QList<Fault>(times, fault));
}

void CompetitionDesk::ReleaseLateAnswers() {
    // The list is emptied before anything is sent, so an answer held back meanwhile waits for the
    // next release. A peer that has gone leaves a null pointer and is skipped.
    for (const LateAnswer& late : std::exchange(m_lateAnswers, {})) {
        if (late.peer)
            late.peer->Send(late.message);
    }
}

} // namespace Dravelin::Local
