#pragma once

#include "engine/scene/Component.h"
#include "voice/devices/SharedVoiceLegacyHooks.h"
#include "voice/devices/VoiceDevices.h"

namespace Dravelin {

/// The older voice's microphone, with its settings. While the newer voice is in use, that takes most requests instead,
/// and answers for itself. Before the scene has started there is no microphone: nothing is done, and getters give their
/// defaults.
class AndroidNativeSound : public Component {
    Q_OBJECT
    SCENE_INSTANCE(AndroidNativeSound, instance)
    /// The settings' boost of the microphone.
    ELEMENT(sliderVolumeGain)
    ELEMENT(btnSwitchAutoGain)

public:
    static constexpr int SampleRate = 48'000;
    static constexpr int LengthInSec = 1;

    /// The largest magnitude in buffer[offset .. end).
    static float ComputeLevel(std::span<const float> buffer, size_t offset, size_t end);

    bool isInited() const { return m_plugin != nullptr; }
    /// Also false once the microphone has gone away.
    bool isRecording() const { return m_plugin && m_plugin->IsRecording(); }

    void StartMic();
    void StopMic();
    /// Closes it for the newer voice, which is about to open its own.
    void SuspendLegacyCaptureForSharedVoice();

    /// Where in the ring of recorded samples the next one goes; negative without a microphone.
    int GetPosition() { return m_plugin ? m_plugin->GetPosition() : -5; }
    /// Copies as much of the ring as there is room for.
    void GetData(std::span<float> array) const;

    void SetSpeakerMode(bool state);
    bool GetSpeakerMode() const { return Hooks::IsSelected() ? Hooks::Speaker() : Get(Setting::SpeakerMode, 0); }

    void SetGainProcess(bool state) { SetAdaptive(Setting::GainProcess, state); }
    void SetAutoGainProcess(bool state) { SetAdaptive(Setting::AutoGainProcess, state); }
    bool GetAutoGainProcess() const { return IsAdaptive(Setting::AutoGainProcess); }
    void SetNewAgcEnabled(bool enabled) { SetAdaptive(Setting::NewAgcEnabled, enabled); }
    bool GetNewAgcEnabled() const { return IsAdaptive(Setting::NewAgcEnabled); }
    void SetGain(float gain) { SetMultiplier(Setting::Gain, gain); }
    void SetMicBoost(float boost) { SetMultiplier(Setting::MicBoost, boost); }
    float GetMicBoost() const { return Hooks::IsSelected() ? Hooks::Multiplier() : float(Get(Setting::MicBoost, 1)); }

    void SetMaxIteration(int value) { Set(Setting::MaxIteration, value); }
    int GetMaxIteration() const { return int(Get(Setting::MaxIteration, -5)); }
    void SetMinGainAutoGain(double value) { Set(Setting::MinGainAutoGain, value); }
    double GetMinGainAutoGain() const { return Get(Setting::MinGainAutoGain, -5); }
    void SetLegacyGainModel(bool legacy) { Set(Setting::LegacyGainModel, legacy); }
    bool GetLegacyGainModel() const { return Get(Setting::LegacyGainModel, 0); }
    void SetAgcTargetRms(float value) { Set(Setting::AgcTargetRms, value); }
    void SetAgcLimiter(float value) { Set(Setting::AgcLimiter, value); }
    void SetAgcMaxGain(float value) { Set(Setting::AgcMaxGain, value); }
    void SetAgcMinGain(float value) { Set(Setting::AgcMinGain, value); }
    void SetAgcAttack(float seconds) { Set(Setting::AgcAttack, seconds); }
    void SetAgcRelease(float seconds) { Set(Setting::AgcRelease, seconds); }

    void SetAutoBluetoothRouting(bool value) { Set(Setting::AutoBluetoothRouting, value); }
    void SetPreferBluetoothSco(bool value) { Set(Setting::PreferBluetoothSco, value); }
    void SetAllowBtFallbackResample(bool value) { Set(Setting::AllowBtFallbackResample, value); }
    void SetBtScoStartTimeoutMs(int milliseconds) { Set(Setting::BtScoStartTimeoutMs, milliseconds); }
    void SetPreferredBtNativeRate(int rate) { Set(Setting::PreferredBtNativeRate, rate); }

    bool getAECSupport() const { return m_plugin && m_plugin->Supports(Setting::EchoCancellation); }
    bool getNSSupport() const { return m_plugin && m_plugin->Supports(Setting::NoiseSuppression); }
    bool getAGSupport() const { return m_plugin && m_plugin->Supports(Setting::AutoGainProcess); }
    /// Echo cancellation.
    void ActiveAEC() { Set(Setting::EchoCancellation, true); }
    void DeActiveAEC() { Set(Setting::EchoCancellation, false); }
    /// Noise suppression.
    void ActiveNS() { Set(Setting::NoiseSuppression, true); }
    void DeActiveNS() { Set(Setting::NoiseSuppression, false); }
    /// Both.
    void ActiveFX() { ActiveAEC(), ActiveNS(); }
    void DeActiveFX() { DeActiveAEC(), DeActiveNS(); }

    Q_INVOKABLE void AudioBoostVolume() { SetMicBoost(float(numberOf(sliderVolumeGain))); }
    Q_INVOKABLE void SwitchAutoGain() { SetNewAgcEnabled(!GetNewAgcEnabled()); }
    /// Shows the newer voice's gain on the slider while that is in use, and the older voice's own afterwards.
    void ShowSharedVoiceProfile(bool selected, float multiplier);

protected:
    void OnStarted() override;

private:
    using Hooks = SharedVoiceLegacyHooks;
    using Setting = IVoicePlugin::Setting;

    void Set(Setting setting, double value);
    double Get(Setting setting, double otherwise) const { return m_plugin ? m_plugin->Get(setting) : otherwise; }
    void SetAdaptive(Setting setting, bool state);
    bool IsAdaptive(Setting setting) const { return Hooks::IsSelected() ? Hooks::Adaptive() : Get(setting, 0); }
    void SetMultiplier(Setting setting, float value);

    std::unique_ptr<IVoicePlugin> m_plugin;
    std::optional<double> m_ownBoost;
};

} // namespace Dravelin
