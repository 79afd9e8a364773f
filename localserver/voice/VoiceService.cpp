#include "localserver/voice/VoiceService.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/service/Services.h"
#include "localserver/voice/RoomVoice.h"
#include "voice/wire/SharedVoiceReplies.h"

namespace Dravelin::Local {
namespace {

constexpr auto PayloadFormat = "zvoip-frame-v1";

const VoiceCapabilityReply SharedPorts{.version = 1,
                                       .mode = "SharedPorts",
                                       .supported = true,
                                       .required = true,
                                       .orderedSessionIds = true,
                                       .voiceProtocolVersion = 2,
                                       .microphoneCloseEcho = true,
                                       .payloadFormat = PayloadFormat};
const VoiceCapabilityReply PerStream{.version = 1, .mode = "PerStream", .payloadFormat = PayloadFormat};

/// None leaves the question unanswered.
void AnswerCapabilities(MessageServer& server, std::function<const VoiceCapabilityReply*()> reply) {
    server.AnswerHello(MessageType::VoiceTransportCapabilities, [reply](Peer& peer, const RoomMessage&) {
        if (const VoiceCapabilityReply* capabilities = reply())
            peer.Send(Message::Create(MessageType::VoiceTransportCapabilities, ToWireJson(*capabilities)));
        return true;
    });
}

} // namespace

VoiceService::VoiceService(Services& services) {
    auto& games = services.Get<GameServers>();
    AnswerCapabilities(games.LobbyServer(), [] { return &SharedPorts; });
    connect(&games, &GameServers::roomOpened, this, [this, &games](Room& room) {
        AnswerCapabilities(room, [&games, isOlder = room.Plan().hasOlderVoice] {
            return !isOlder ? &SharedPorts : games.isStrict ? nullptr : &PerStream;
        });
        new RoomVoice(room, faults);
    });
}

} // namespace Dravelin::Local
