#include "engine/sound/Speakers.h"

#include "engine/sound/Mixer.h"

#include <QAudioSink>
#include <QEventLoop>
#include <QMediaDevices>
#include <QTimer>

namespace Dravelin {

namespace {

/// 80 ms. Much less, and the sound breaks up.
constexpr int BufferBytes = 7680;
constexpr std::chrono::seconds RetryInterval{2};

/// The mixer's output as the endless stream of 16-bit samples that a sink pulls.
class MixerStream : public QIODevice {
public:
    explicit MixerStream(Mixer& mixer) : m_mixer(mixer) { open(ReadOnly | Unbuffered); }

    bool isSequential() const override { return true; }
    qint64 bytesAvailable() const override { return BufferBytes; }

protected:
    qint64 readData(char* data, qint64 maxBytes) override {
        const auto block = std::span(m_block).first(std::min(m_block.size(), size_t(maxBytes) / sizeof(qint16)));
        m_mixer.Render(block);
        std::ranges::transform(block, reinterpret_cast<qint16*>(data),
                               [](float sample) { return qint16(sample * std::numeric_limits<qint16>::max()); });
        return block.size() * sizeof(qint16);
    }

    qint64 writeData(const char*, qint64) override { return -1; }

private:
    Mixer& m_mixer;
    std::array<float, BufferBytes / sizeof(qint16)> m_block;
};

QAudioFormat MixerFormat() {
    QAudioFormat format;
    format.setSampleRate(Mixer::SampleRate);
    format.setChannelCount(1);
    format.setSampleFormat(QAudioFormat::Int16);
    return format;
}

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
    const auto keepOpen = [&] {
        if (sink && sink->state() != QAudio::StoppedState)
            return;
        sink.reset();
        if (const QAudioDevice device = QMediaDevices::defaultAudioOutput(); !device.isNull()) {
            sink.emplace(device, MixerFormat());
            sink->setBufferSize(BufferBytes);
            sink->start(&stream);
        }
        m_audible = sink && sink->state() != QAudio::StoppedState;
    };
    keepOpen();
    if (!m_audible)
        Log::Info("[Sound] There is no sound device; the game is silent.");

    QTimer retry;
    retry.callOnTimeout(keepOpen);
    retry.start(RetryInterval);
    QEventLoop().exec();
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
