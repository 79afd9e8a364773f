#include "talk/controller/SharedVoiceSpeakers.h"

#include "core/Setting.h"
#include "engine/platform/Platform.h"
#include "net/NetworkManager.h"
#include "talk/room/ZVoip.h"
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
    QList<int> present;
    for (const RoomUser& member : NetworkManager::instance->Members())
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

void SharedVoiceSpeakers::SetSilence(const QString& reason) {
    const bool isNew = std::exchange(m_silence, reason) != reason;
    if (isNew)
        ZVoip::LogSilence(reason);
    m_playback->SetOutputEnabled(reason.isEmpty());
    if (isNew && !reason.isEmpty() && m_output)
        m_output->Flush();
}

void SharedVoiceSpeakers::Enqueue(const SharedVoiceReceivedFrame& frame) {
    if (!m_silence.isEmpty())
        return;
    m_playback->Enqueue(frame);
    if (m_output)
        m_output->Resume();
    // The payload is laid out like a datagram of the older voice.
    ZVoip::instance->Hear(frame.SpeakerSeat, frame.Payload);
}

void SharedVoiceSpeakers::ResetSpeaker(int seat) {
    if (m_playback)
        m_playback->ResetSpeaker(seat);
}

bool SharedVoiceSpeakers::HasFailed() const {
    return *m_playback->LastError() || (m_output && *m_output->LastError());
}

} // namespace Dravelin::ClientVoice
