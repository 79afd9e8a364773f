#include "engine/sound/Microphone.h"

#include "engine/sound/DefaultInput.h"
#include "engine/sound/EchoCanceller.h"
#include "engine/sound/Mixer.h"

#include <QAudioSource>
#include <QElapsedTimer>
#include <QTimer>

namespace Dravelin {

namespace {

using namespace std::chrono_literals;

/// 20 ms.
constexpr int BufferBytes = 1920;
constexpr std::chrono::milliseconds WatchInterval = 100ms;
constexpr std::chrono::milliseconds LongestPause = 1s;
/// A headset without a cable first has to turn from music to speech.
constexpr std::chrono::milliseconds LongestStart = 4s;

QAudioFormat DeviceFormat() {
    QAudioFormat format;
    format.setSampleRate(Mixer::SampleRate);
    format.setChannelCount(1);
    format.setSampleFormat(QAudioFormat::Int16);
    return format;
}

} // namespace

/// The open device. It lives on the microphone's thread until the recording ends.
class Microphone::Recording::Device : public QObject {
public:
    Device(QObject* parent, std::shared_ptr<Recording> recording, std::atomic<int>& held)
        : QObject(parent), m_recording(std::move(recording)), m_held(held), m_input(DefaultInput()) {
        // What was played before the microphone opened leaves no echo any more.
        while (m_recording->m_played->Read(Mixer::SampleRate, m_played) > 0) {
        }
        if (!m_input.isNull())
            EndOnError([this] { Start(); });
        m_lastData.start();
        m_watch.callOnTimeout([this] { EndIfLost(); });
        m_watch.start(WatchInterval);
        EndIfLost();
    }

    ~Device() override {
        // The source's destructor runs events, and among them the end of the thread, which deletes the parent.
        setParent(nullptr);
        if (m_source)
            m_source->stop();
        m_recording->Close();
        --m_held;
    }

private:
    void Start() {
        m_canceller.emplace(m_recording->m_options.EchoCancellation, m_recording->m_options.NoiseSuppression);
        m_source.emplace(m_input, DeviceFormat());
        m_source->setBufferSize(BufferBytes);
        // Qt holds the sound server's lock while it writes to a device of ours, so this reads instead.
        if (QIODevice* stream = m_source->start())
            connect(stream, &QIODevice::readyRead, this, [this, stream] { EndOnError([&] { ReadAll(*stream); }); });
    }

    /// Qt lets no error out of its event loop: that would end the process.
    void EndOnError(const std::function<void()>& action) {
        try {
            action();
        } catch (...) {
            Log::CurrentError("Sound");
            m_recording->Close();
        }
    }

    /// A device that is unplugged reports no error. Its stream stops, or goes on with what the speakers play.
    bool EndIfLost() {
        const bool isClosed = m_recording->m_state == State::Ended;
        const auto longest = m_recording->m_state == State::Opening ? LongestStart : LongestPause;
        const bool isLost = isClosed || !m_source || m_source->state() == QAudio::StoppedState ||
                            m_lastData.hasExpired(longest.count()) || !IsListed(m_input);
        if (!isClosed && isLost)
            Log::Info("Sound", "There is no microphone, or it has fallen silent.");
        if (isLost) {
            m_recording->Close();
            deleteLater();
        }
        return isLost;
    }

    void ReadAll(QIODevice& stream) {
        std::array<qint16, BufferBytes> samples;
        while (const qint64 size = stream.read(reinterpret_cast<char*>(samples.data()), sizeof(samples))) {
            m_lastData.start();
            if (size < 0 || EndIfLost())
                return;
            Take(std::span(samples).first(size_t(size) / sizeof(qint16)));
        }
    }

    void Take(std::span<const qint16> samples) {
        while (!samples.empty()) {
            const std::span<const qint16> next = samples.first(std::min(samples.size(), m_block.size() - m_filled));
            std::ranges::transform(next, m_block.begin() + ptrdiff_t(m_filled),
                                   [](qint16 sample) { return float(sample) / 32'768; });
            m_filled += next.size();
            samples = samples.subspan(next.size());
            if (m_filled == m_block.size())
                Process(samples.size() / m_block.size());
        }
    }

    /// `later` blocks have been recorded after this one. Each has its share of what was played, so that they keep step
    /// also after a delay.
    void Process(size_t later) {
        m_filled = 0;
        while (size_t(m_recording->m_played->Count()) >= m_played.size() * (later + 1)) {
            m_recording->m_played->Read(Mixer::SampleRate, m_played);
            m_canceller->AddPlayed(m_played);
        }
        m_canceller->SetGainControl(m_recording->m_hasGainControl);
        m_canceller->Process(m_block);
        if (m_recording->m_recorded.Count() + int(m_block.size()) > LongestWait)
            m_recording->m_hasGap = true;
        m_recording->m_recorded.Write(m_block);
        State opening = State::Opening;
        m_recording->m_state.compare_exchange_strong(opening, State::Running);
    }

    const std::shared_ptr<Recording> m_recording;
    std::atomic<int>& m_held;
    const QAudioDevice m_input;
    std::optional<QAudioSource> m_source;
    std::optional<EchoCanceller> m_canceller;
    QTimer m_watch;
    QElapsedTimer m_lastData;
    std::array<float, EchoCanceller::BlockSamples> m_block{};
    std::array<float, EchoCanceller::BlockSamples> m_played{};
    size_t m_filled = 0;
};

ISharedVoiceCaptureSource::Result Microphone::Recording::Read(std::span<float> frame) {
    using Result = ISharedVoiceCaptureSource::Result;
    if (m_state == State::Ended)
        return Result::Ended;
    if (m_hasGap.exchange(false))
        return Result::Gap;
    if (size_t(m_recorded.Count()) < frame.size())
        return Result::NothingYet;
    m_recorded.Read(Mixer::SampleRate, frame);
    return Result::Frame;
}

void Microphone::Recording::DiscardPending() {
    std::array<float, EchoCanceller::BlockSamples> dropped;
    while (m_recorded.Read(Mixer::SampleRate, dropped) > 0) {
    }
}

Microphone::Microphone() : m_worker(new QObject) {
    m_thread.setObjectName("Microphone");
    m_worker->moveToThread(&m_thread);
    QObject::connect(&m_thread, &QThread::finished, m_worker, &QObject::deleteLater);
}

Microphone::~Microphone() {
    m_thread.quit();
    m_thread.wait();
}

std::shared_ptr<Microphone::Recording> Microphone::Open(const SharedVoiceInputOptions& options,
                                                        std::shared_ptr<SharedPcmRing> played) {
    auto recording = std::make_shared<Recording>(options, std::move(played));
    ++m_held;
    if (!m_thread.isRunning())
        m_thread.start();
    QMetaObject::invokeMethod(m_worker, [this, recording] { new Recording::Device(m_worker, recording, m_held); });
    return recording;
}

} // namespace Dravelin
