#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AndroidNativeSound.h"

namespace Dravelin {

/// For developers: plays the older voice's microphone straight back, and changes its settings.
class AndroidNativeMicPlayer : public Component {
    Q_OBJECT
    /// Shows the input's level.
    ELEMENT(sliderLevel)
    SHOWN_VALUE(bool, isRecording, false)
    SHOWN_VALUE(bool, SpeakerMode, true)

public:
    Q_INVOKABLE void StartMic();
    Q_INVOKABLE void StopMic();
    Q_INVOKABLE void SwapSpeakerMode();
    Q_INVOKABLE void SetGainProcess(bool on) { AndroidNativeSound::instance->SetGainProcess(on); }
    Q_INVOKABLE void SetAutoGainProcess(bool on) { AndroidNativeSound::instance->SetAutoGainProcess(on); }
    Q_INVOKABLE void SetGain(float gain) { AndroidNativeSound::instance->SetGain(gain); }
    /// Throws std::invalid_argument for text that is no number.
    Q_INVOKABLE void SetIteration(const QString& count);

protected:
    void OnFrame() override;
    void OnHidden() override { StopMic(); }

private:
    std::vector<float> m_microphoneBuffer = std::vector<float>(AndroidNativeSound::SampleRate);
    size_t m_head = 0;
    std::unique_ptr<ISharedVoiceOutputDevice> m_output;
};

} // namespace Dravelin
