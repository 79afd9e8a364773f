#include "localserver/voice/VoiceService.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/service/Services.h"
#include "localserver/voice/RoomVoice.h"
#include "voice/wire/SharedVoiceReplies.h"

namespace Dravelin::Local {
namespace {

void AnswerCapabilities(SignInServer& server) {
    const VoiceCapabilityReply sharedPorts{.version = 1,
                                           .mode = "SharedPorts",
                                           .supported = true,
                                           .required = true,
                                           .orderedSessionIds = true,
                                           .voiceProtocolVersion = 2,
                                           .microphoneCloseEcho = true,
                                           .payloadFormat = "zvoip-frame-v1"};
    server.AnswerHello(MessageType::VoiceTransportCapabilities,
                       [reply = Message::Create(MessageType::VoiceTransportCapabilities, ToWireJson(sharedPorts))](
                           Peer& peer, const RoomMessage&) {
                           peer.Send(reply);
                           return true;
                       });
}

} // namespace

VoiceService::VoiceService(Services& services) {
    auto& games = services.Get<GameServers>();
    AnswerCapabilities(games.LobbyServer());
    connect(&games, &GameServers::roomOpened, this, [](Room& room) {
        AnswerCapabilities(room);
        new RoomVoice(room);
    });
}

} // namespace Dravelin::Local
