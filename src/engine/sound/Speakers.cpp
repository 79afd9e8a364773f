#include "engine/sound/Speakers.h"

#include "engine/sound/DeviceFormat.h"

#include <QAudioSink>
#include <QEventLoop>
#include <QMediaDevices>
#include <QTimer>

namespace Dravelin {

namespace {

using namespace std::chrono_literals;

/// 80 ms. Much less, and the sound breaks up.
constexpr int BufferBytes = 7680;
constexpr std::chrono::milliseconds BufferLength = 80ms;
constexpr std::chrono::milliseconds RetryInterval = 500ms;
constexpr std::chrono::milliseconds LongestPause = 1s;

/// The mixer's output as the endless stream of 16-bit samples that a sink pulls.
class MixerStream : public QIODevice {
    using Clock = std::chrono::steady_clock;

public:
    explicit MixerStream(Mixer& mixer) : m_mixer(mixer) { open(ReadOnly | Unbuffered); }

    bool isSequential() const override { return true; }
    qint64 bytesAvailable() const override { return BufferBytes; }

    bool IsStalled() const { return Clock::now() - m_lastRead >= LongestPause; }
    /// Drops what would have been heard since the last read.
    void CatchUp() {
        const auto now = Clock::now();
        m_lastRead = std::max(m_lastRead, now - LongestPause);
        for (; now - m_lastRead >= BufferLength; m_lastRead += BufferLength)
            m_mixer.Render(m_block);
    }

protected:
    qint64 readData(char* data, qint64 maxBytes) override {
        const auto now = Clock::now();
        const auto pause = now - std::exchange(m_lastRead, now) - BufferLength;
        if (pause > 0s)
            m_mixer.AddPause(size_t(Mixer::SampleRate * std::min<Clock::duration>(pause, LongestPause) / 1s));
        const auto block = std::span(m_block).first(std::min(m_block.size(), size_t(maxBytes) / sizeof(qint16)));
        m_mixer.Render(block);
        std::ranges::transform(block, reinterpret_cast<qint16*>(data),
                               [](float sample) { return qint16(sample * std::numeric_limits<qint16>::max()); });
        return block.size() * sizeof(qint16);
    }

    qint64 writeData(const char*, qint64) override { return -1; }

private:
    Mixer& m_mixer;
    Clock::time_point m_lastRead = Clock::now();
    std::array<float, BufferBytes / sizeof(qint16)> m_block;
};

} // namespace

void Speakers::Open(Mixer& mixer) {
    // Taken as audible until the thread knows better, so that the first music is not lost.
    m_audible = true;
    m_thread.reset(QThread::create([this, &mixer] { Play(mixer); }));
    m_thread->setObjectName("Speakers");
    m_thread->start();
}

void Speakers::Close() {
    if (!m_thread)
        return;
    m_thread->quit();
    m_thread->wait();
    m_thread.reset();
    m_audible = false;
}

void Speakers::Play(Mixer& mixer) {
    MixerStream stream(mixer);
    std::optional<QAudioSink> sink;
    const auto close = [&] {
        // It would ask for more while it is destroyed, and end the process.
        if (sink)
            sink->stop();
        sink.reset();
    };
    const auto isPlaying = [&] { return sink && sink->state() != QAudio::StoppedState; };

    QTimer unheard;
    unheard.callOnTimeout([&] { stream.CatchUp(); });
    const auto keepOpen = [&] {
        // A device that is unplugged reports no error. It just asks for no more.
        if (isPlaying() && !stream.IsStalled())
            return;
        close();
        stream.CatchUp();
        if (const QAudioDevice device = QMediaDevices::defaultAudioOutput(); !device.isNull()) {
            sink.emplace(device, DeviceFormat());
            sink->setBufferSize(BufferBytes);
            sink->start(&stream);
        }
        if (const bool isAudible = isPlaying(); m_audible.exchange(isAudible) != isAudible)
            Log::Info("Sound",
                      isAudible ? "There is a sound device again." : "There is no sound device; the game is silent.");
        m_audible || mixer.IsIdle() ? unheard.stop() : unheard.start(BufferLength);
    };
    keepOpen();

    QTimer retry;
    retry.callOnTimeout(keepOpen);
    retry.start(RetryInterval);
    QEventLoop().exec();
    // The sink runs events while it is destroyed, and the next one must not be made in its place meanwhile.
    retry.stop();
    close();
}

int Speakers::SampleRate() const {
    return Mixer::SampleRate;
}

/// The sound server converts to whatever the device wants, so the mixer's rate is the only one there is.
bool Speakers::Reset(int sampleRate, std::function<void()> changed) {
    if (sampleRate != Mixer::SampleRate)
        return false;
    MainThread::Post(std::move(changed));
    return true;
}

} // namespace Dravelin
