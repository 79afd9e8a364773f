#include "app/startup/boot/AudioSettingsSetter.h"

#include "engine/scene/Stage.h"

namespace Dravelin {

QML_COMPONENT(AudioSettingsSetter)

namespace {
constexpr int WantedSampleRate = 48'000;
constexpr double ResetWaitSeconds = 3;
} // namespace

void AudioSettingsSetter::OnCreated() {
    if (Platform::Current().audio->SampleRate() == WantedSampleRate)
        CompleteStartup();
    else
        Set48k();
}

void AudioSettingsSetter::Set48k() {
    resetDeadline = Time::Real() + ResetWaitSeconds;
    const auto onChanged = [self = QPointer(this)] {
        if (self)
            self->CompleteStartup();
    };
    if (!Platform::Current().audio->Reset(WantedSampleRate, onChanged))
        CompleteStartup();
}

void AudioSettingsSetter::OnFrame() {
    if (Time::Real() >= resetDeadline)
        CompleteStartup();
}

void AudioSettingsSetter::CompleteStartup() {
    if (!std::exchange(completed, true))
        Stage::Current().LoadScene(TargetSceneName());
}

} // namespace Dravelin
