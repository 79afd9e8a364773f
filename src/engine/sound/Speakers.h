#pragma once

#include "engine/platform/Platform.h"

#include <atomic>
#include <thread>

struct pa_mainloop;

namespace Dravelin {

/// The Linux sound output: the sound server's default device, fed on a thread of its own. While there is none, the
/// mixer runs on unheard, so that speech is heard from the present when one is back. In a silence the device stays
/// open, as some swallow the first word after they were closed, but the thread wakes rarely. Qt's own output wakes as
/// often as in speech, and never finds a server that starts after the client.
class Speakers : public IAudioOutput {
public:
    ~Speakers() override { Close(); }

    void Open(Mixer& mixer) override;
    void Close() override;
    void Wake() override;
    bool IsAudible() const override { return m_audible; }
    int SampleRate() const override;
    bool Reset(int sampleRate, std::function<void()> changed) override;

private:
    void Play(Mixer& mixer, const std::stop_token& closed);
    void SetAudible(bool audible);

    std::shared_ptr<pa_mainloop> m_loop;
    std::atomic<bool> m_audible = false;
    std::atomic<bool> m_rests = false;
    std::atomic<bool> m_isCalled = false;
    std::jthread m_thread;
};

} // namespace Dravelin
