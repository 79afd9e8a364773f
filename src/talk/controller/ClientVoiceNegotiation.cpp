#include "talk/controller/ClientVoiceNegotiation.h"

#include "voice/wire/SharedVoiceReplies.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr qsizetype LongestReply = 2048;

ClientVoiceMode ModeOf(const QString& json) {
    using enum ClientVoiceMode;
    const auto reply = json.size() <= LongestReply ? ParseRecord<VoiceCapabilityReply>(json) : std::nullopt;
    if (!reply || reply->version != 1 || reply->payloadFormat != "zvoip-frame-v1")
        return Failed;
    if (reply->mode == "PerStream" && !reply->required)
        return PerStream;
    const bool isShared = reply->mode == "SharedPorts" && reply->supported && reply->required &&
                          reply->orderedSessionIds && reply->microphoneCloseEcho && reply->voiceProtocolVersion == 2;
    return isShared ? SharedPorts : Failed;
}

} // namespace

bool ClientVoiceNegotiation::Observe(const QString& json) {
    const ClientVoiceMode offered = ModeOf(json);
    if (m_mode == ClientVoiceMode::Pending || m_mode == offered)
        m_mode = offered;
    else
        m_mode = ClientVoiceMode::Failed;
    return m_mode != ClientVoiceMode::Failed;
}

void ClientVoiceNegotiation::AuthenticationSucceeded() {
    if (m_mode == ClientVoiceMode::Pending)
        m_mode = ClientVoiceMode::PerStream;
}

} // namespace Dravelin::ClientVoice
