#include "localserver/voice/RoomVoice.h"

#include "localserver/rooms/GameServers.h"
#include "voice/wire/SharedVoiceReplies.h"

namespace Dravelin::Local {

RoomVoice::RoomVoice(Room& room, const RelayFaults& faults) : QObject(&room), m_listeners(room) {
    if (room.Plan().hasOlderVoice) {
        m_olderRelay = std::make_unique<OlderRelay>(room, m_listeners, faults);
        room.SetVoicePorts(m_olderRelay->ReceiverPort(), m_olderRelay->SenderPort());
        m_speakers = std::make_unique<SimulatedSpeakers>(room, *m_olderRelay);
    } else {
        m_sharedRelay = std::make_unique<SharedRelay>(room, m_listeners, faults);
        m_speakers = std::make_unique<SimulatedSpeakers>(room, *m_sharedRelay);
    }
    room.Answer(MessageType::VoiceTransportSession, [this](Peer& peer, const RoomMessage&) {
        AnswerSession(peer);
        return true;
    });
}

void RoomVoice::AnswerSession(Peer& peer) {
    VoiceSessionReply reply{.version = 1, .status = "legacy"};
    if (m_sharedRelay) {
        reply.session = m_sharedRelay->Grant(peer);
        reply.status = reply.session ? "ready" : "no-membership";
    }
    peer.Send(Message::Create(MessageType::VoiceTransportSession, ToWireJson(reply)));
}

} // namespace Dravelin::Local
