#include "engine/sound/AndroidNativeSound.h"

#include "engine/platform/Platform.h"

namespace Dravelin {

QML_COMPONENT(AndroidNativeSound)

void AndroidNativeSound::OnStarted() {
    m_plugin = Platform::Current().voice->MakePlugin(SampleRate, LengthInSec);
    SetMicBoost(1);
}

float AndroidNativeSound::ComputeLevel(std::span<const float> buffer, size_t offset, size_t end) {
    float level = 0;
    for (size_t index = offset; index < std::min(end, buffer.size()); ++index)
        level = std::max(level, std::abs(buffer[index]));
    return level;
}

void AndroidNativeSound::StartMic() {
    if (m_plugin && !Hooks::TryCapture(true) && Hooks::LegacyReady())
        m_plugin->StartMic();
}

void AndroidNativeSound::StopMic() {
    if (m_plugin && !Hooks::TryCapture(false))
        SuspendLegacyCaptureForSharedVoice();
}

void AndroidNativeSound::SuspendLegacyCaptureForSharedVoice() {
    if (m_plugin)
        m_plugin->StopMic();
}

void AndroidNativeSound::GetData(std::span<float> array) const {
    if (!m_plugin)
        return;
    const std::span<const float> ring = m_plugin->GetData();
    std::ranges::copy(ring.first(std::min(ring.size(), array.size())), array.begin());
}

void AndroidNativeSound::SetSpeakerMode(bool state) {
    if (m_plugin && !Hooks::TrySpeaker(state))
        Set(Setting::SpeakerMode, state);
}

void AndroidNativeSound::Set(Setting setting, double value) {
    if (m_plugin)
        m_plugin->Set(setting, value);
}

void AndroidNativeSound::SetAdaptive(Setting setting, bool state) {
    if (m_plugin && !Hooks::TryGain(state, Hooks::Multiplier()))
        Set(setting, state);
}

void AndroidNativeSound::SetMultiplier(Setting setting, float value) {
    if (m_plugin && !Hooks::TryGain(Hooks::Adaptive(), value))
        Set(setting, value);
}

void AndroidNativeSound::ShowSharedVoiceProfile(bool selected, float multiplier) {
    if (!sliderVolumeGain)
        return;
    if (selected) {
        if (!m_ownBoost)
            m_ownBoost = numberOf(sliderVolumeGain);
        setNumber(sliderVolumeGain, multiplier);
    } else if (m_ownBoost) {
        setNumber(sliderVolumeGain, *std::exchange(m_ownBoost, std::nullopt));
    }
}

} // namespace Dravelin
