#pragma once

#include "engine/platform/Platform.h"

#include <QThread>

#include <atomic>

namespace Dravelin {

/// The Linux sound output: the system's default device, fed on a thread of its own. While there is none, the mixer runs
/// on unheard, so that speech is heard from the present when one is back.
class Speakers : public IAudioOutput {
public:
    ~Speakers() override { Close(); }

    void Open(Mixer& mixer) override;
    void Close() override;
    bool IsAudible() const override { return m_audible; }
    int SampleRate() const override;
    bool Reset(int sampleRate, std::function<void()> changed) override;

private:
    void Play(Mixer& mixer);

    std::unique_ptr<QThread> m_thread;
    std::atomic<bool> m_audible = false;
};

} // namespace Dravelin
