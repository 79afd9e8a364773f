#include "talk/controller/SharedVoiceSpeakers.h"

#include "core/Log.h"
#include "core/Setting.h"
#include "engine/platform/Platform.h"
#include "net/NetworkManager.h"
#include "talk/older/ZVoip.h"
#include "voice/sound/SharedPcmRing.h"

namespace Dravelin::ClientVoice {
namespace {

SharedVoicePlaybackOptions OptionsFor(const SharedVoiceSession& session) {
    SharedVoicePlaybackOptions options = Setting<SharedVoicePlaybackOptions>();
    options.MaximumPacketAgeMilliseconds = std::min(1000, session.maxPacketAgeMilliseconds);
    options.ReorderMilliseconds = std::min(20, session.maxPacketAgeMilliseconds / 2);
    options.MaximumPayloadBytes = session.maxPacketBytes - SharedVoiceWire::HeaderBytes;
    return options;
}

} // namespace

void SharedVoiceSpeakers::Begin(const SharedVoiceTransport& transport, const SharedVoiceSession& session,
                                SharedVoiceRoute route) {
    End();
    const SharedVoicePlaybackOptions options = OptionsFor(session);
    m_playback = std::make_unique<SharedVoicePlayback>(transport.RoomEpoch, options);
    if (options.UseEngineAudioSource)
        return;
    m_output = std::make_unique<SharedVoiceOutputPump>(
        Platform::Current().voice->MakeOutput(route),
        [playback = m_playback.get()](std::span<float> frame) { playback->Render(frame, SharedPcmRing::SampleRate); },
        route);
}

void SharedVoiceSpeakers::End() {
    m_output.reset();
    m_ownOutputs.clear();
    m_playback.reset();
    m_bound.clear();
}

void SharedVoiceSpeakers::FollowMembers() {
    if (!m_playback)
        return;
    const NetworkManager& room = *NetworkManager::instance;
    QList<int> present;
    for (const QList<RoomUser>* members : {&room.users, &room.gods})
        for (const RoomUser& member : *members)
            present += member.IdInRoom;
    for (const int seat : m_bound) {
        if (present.contains(seat))
            continue;
        m_ownOutputs.erase(seat);
        m_playback->UnbindSpeaker(seat);
    }
    for (const int seat : present) {
        m_playback->BindSpeaker(seat);
        m_playback->SetSpeakerAllowed(seat, ZVoip::IsHeard(seat));
        const auto number = m_output || m_ownOutputs.contains(seat) ? std::nullopt : m_playback->NumberOf(seat);
        if (number)
            m_ownOutputs[seat] = std::make_unique<SharedVoiceSpeakerOutput>(*m_playback, *number);
    }
    m_bound = std::move(present);
}

void SharedVoiceSpeakers::SetOutputEnabled(bool enabled) {
    const bool wasEnabled = std::exchange(m_isOutputEnabled, enabled);
    if (enabled != wasEnabled)
        Log::Info("Voice", enabled ? "The table is let through." : "The table is silenced.");
    if (m_playback)
        m_playback->SetOutputEnabled(enabled);
    if (m_output && wasEnabled && !enabled)
        m_output->Flush();
}

void SharedVoiceSpeakers::Enqueue(const SharedVoiceReceivedFrame& frame) {
    if (!m_playback || !m_isOutputEnabled)
        return;
    m_playback->Enqueue(frame);
    // The payload is laid out like a datagram of the older voice.
    if (ZVoip::IsHeard(frame.SpeakerSeat))
        emit ZVoip::instance->Heard(frame.SpeakerSeat, frame.Payload);
}

bool SharedVoiceSpeakers::HasFailed() const {
    return m_playback && (*m_playback->LastError() || (m_output && *m_output->LastError()));
}

} // namespace Dravelin::ClientVoice
