#include "localserver/voice/RoomVoice.h"

#include "localserver/accounts/Account.h"
#include "protocol/AccessType.h"
#include "voice/wire/SharedVoiceReplies.h"

namespace Dravelin::Local {
namespace {

constexpr int FirstListener = 10'000;
constexpr int ListenerIds = 90'000;
/// The client renews what it was granted every 10 seconds.
constexpr double ListeningSeconds = 25;

enum ListeningResult { Granted = 1, Stopped = 0, NotPermitted = -1, HasAPlace = -2 };

} // namespace

RoomVoice::RoomVoice(Room& room) : QObject(&room), m_room(room) {
    room.Answer(MessageType::VoiceTransportSession, [this](Peer& peer, const RoomMessage&) {
        AnswerSession(peer);
        return true;
    });
    room.Answer(MessageType::ListenToRoom2, [this](Peer& peer, const RoomMessage& request) {
        AnswerListening(peer, request);
        return true;
    });
    connect(&room, &Room::membersChanged, this, &RoomVoice::OnMembersChanged);
}

void RoomVoice::AnswerSession(Peer& peer) {
    VoiceSessionReply reply{.version = 1, .status = "no-membership"};
    if (const Room::Ear ear = EarOf(peer); ear.id != Seats::None) {
        reply.status = "ready";
        reply.session = m_relay.Grant(peer, ear);
    }
    peer.Send(Message::Create(MessageType::VoiceTransportSession, ToWireJson(reply)));
}

void RoomVoice::AnswerListening(Peer& peer, const RoomMessage& request) {
    const QString requestId = request.Text(0);
    const auto refuse = [&](ListeningResult result) {
        StopListening(peer);
        peer.Send(Message::Create(MessageType::ListenToRoom2Result, requestId, int(result), "", "", ""));
    };
    if (!request.Flag(1))
        return refuse(Stopped);
    if (peer.account->profile.AccType < AccessType::GameManager)
        return refuse(NotPermitted);
    if (m_room.IdOf(peer) != Seats::None)
        return refuse(HasAPlace);

    QStringList speakers;
    for (int seat = 0; seat < Seats::FirstFurther; ++seat)
        speakers += QString::number(seat);
    const Listening& listening = Listen(peer, requestId, request.Text(2) != "public");
    peer.Send(Message::Create(MessageType::ListenToRoom2Result, requestId, int(Granted), listening.ear.id,
                              listening.token, speakers.join(',')));
}

const RoomVoice::Listening& RoomVoice::Listen(const Peer& peer, const QString& requestId, bool hearsAll) {
    Listening& listening = m_listening[&peer];
    if (listening.requestId != requestId || listening.ear.hearsAll != hearsAll)
        listening = {requestId, RandomSecret() + RandomSecret(),
                     Room::Ear{FirstListener + m_listenerCount++ % ListenerIds, hearsAll}};
    listening.expiry.Start(ListeningSeconds, [this, &peer] { StopListening(peer); });
    return listening;
}

void RoomVoice::StopListening(const Peer& peer) {
    m_listening.erase(&peer);
    m_relay.EndSessions([this](const Peer& each) { return EarOf(each); });
}

Room::Ear RoomVoice::EarOf(const Peer& peer) const {
    if (const int id = m_room.IdOf(peer); id != Seats::None)
        return {id};
    const auto listening = m_listening.find(&peer);
    return listening == m_listening.end() ? Room::Ear() : listening->second.ear;
}

void RoomVoice::OnMembersChanged() {
    std::erase_if(m_listening, [this](const auto& entry) {
        return !m_room.Peers().contains(entry.first) || m_room.IdOf(*entry.first) != Seats::None;
    });
    m_relay.EndSessions([this](const Peer& peer) { return EarOf(peer); });
}

} // namespace Dravelin::Local
