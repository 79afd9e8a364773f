#include "kept/talk/AndroidNativeMicPlayer.h"

#include "core/Rest.h"
#include "engine/platform/Platform.h"

namespace Dravelin {

QML_COMPONENT(AndroidNativeMicPlayer)

void AndroidNativeMicPlayer::StartMic() {
    AndroidNativeSound& sound = *AndroidNativeSound::instance;
    m_output = Platform::Current().voice->MakeOutput(SharedVoiceRoute::Auto);
    sound.StartMic();
    sound.SetSpeakerMode(sound.GetSpeakerMode());
    m_head = size_t(sound.GetPosition());
}

void AndroidNativeMicPlayer::StopMic() {
    if (AndroidNativeSound::instance)
        AndroidNativeSound::instance->StopMic();
    m_output.reset();
}

void AndroidNativeMicPlayer::SwapSpeakerMode() {
    Publish(SpeakerMode, !SpeakerMode);
    AndroidNativeSound::instance->SetSpeakerMode(SpeakerMode);
}

void AndroidNativeMicPlayer::SetIteration(const QString& count) {
    bool isNumber = false;
    const int value = count.toInt(&isNumber);
    if (!isNumber)
        throw std::invalid_argument("Not a number: " + count.toStdString());
    AndroidNativeSound::instance->SetMaxIteration(value);
}

void AndroidNativeMicPlayer::OnFrame() {
    AndroidNativeSound& sound = *AndroidNativeSound::instance;
    Publish(isRecording, sound.isRecording());
    if (!isRecording || !m_output)
        return;
    Rest::PutOff();
    const size_t length = m_microphoneBuffer.size();
    const auto position = size_t(sound.GetPosition());
    sound.GetData(m_microphoneBuffer);
    std::array<float, 960> block;
    while ((position + length - m_head) % length > block.size()) {
        for (float& sample : block)
            sample = m_microphoneBuffer[std::exchange(m_head, (m_head + 1) % length)];
        m_output->Write(block);
        setNumber(sliderLevel, AndroidNativeSound::ComputeLevel(block, 0, block.size()));
    }
}

} // namespace Dravelin
