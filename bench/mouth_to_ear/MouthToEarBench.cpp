// How long a word takes from the microphone to the ear, through a sound server's devices, next to the way through the
// bare devices. All that the client does lies between; only the network is left out. The argument is how many seconds
// of talk went before.

#include "core/Time.h"
#include "engine/sound/DefaultInput.h"
#include "engine/sound/Microphone.h"
#include "engine/sound/Speakers.h"
#include "engine/sound/VoiceOutput.h"
#include "tests/support/sound/SoundServer.h"
#include "voice/capture/SharedVoiceCapturePump.h"
#include "voice/devices/SharedVoiceOutputPump.h"
#include "voice/playback/SharedVoicePlayback.h"

#include <QAudioSource>

#include <benchmark/benchmark.h>

using namespace Dravelin;

namespace {

using Moment = std::chrono::nanoseconds;

constexpr int Seat = 3;
constexpr int Words = 10;

bool HasWord(std::span<const float> samples) {
    return std::ranges::any_of(samples, [](float sample) { return sample > 0.1f; });
}

/// Talks into the microphone: a murmur, and now and then a loud word.
struct Mouth : ILiveSound {
    void Render(std::span<float> block) noexcept override {
        const bool isWord = isAsked.exchange(false);
        for (float& sample : block) {
            sample = (isWord ? 0.5f : 0.01f) * std::sin(m_phase);
            // Left to grow, it would after some minutes be too large to change any more.
            m_phase = std::fmod(m_phase + 0.05f, 2 * std::numbers::pi_v<float>);
        }
        if (isWord)
            saidAt = Time::Steady();
    }

    std::atomic<bool> isAsked = false;
    std::atomic<Moment> saidAt{};

private:
    float m_phase = 0;
};

/// Listens to what a table's mixer would give to the speakers, at the pace at which they ask for it.
struct Ear : ILiveSound {
    void Render(std::span<float> block) noexcept override {
        table.Render(block);
        if (HasWord(block))
            heardAt = Time::Steady();
        std::ranges::fill(block, 0.0f);
    }

    Mixer table;
    std::atomic<Moment> heardAt{};
};

/// The devices of one client. The microphone hears the speakers, which carry nothing but the mouth.
struct Devices {
    Devices() {
        server.SetMicrophone(SoundServer::Echo);
        qputenv("PULSE_SERVER", server.Address().toUtf8());
        mixer.Add(mouth);
        mixer.Add(ear);
        speakers.Open(mixer);
    }

    static Devices& Get() {
        static std::unique_ptr<Devices> devices;
        if (!devices) {
            devices = std::make_unique<Devices>();
            // Qt's sound goes with the application.
            qAddPostRoutine([] { devices.reset(); });
        }
        return *devices;
    }

    SoundServer server;
    Mouth mouth;
    Ear ear;
    Mixer mixer;
    Speakers speakers;
    const Ticker ticker;
};

/// Lets `seconds` pass, or less if the condition holds before.
bool Await(double seconds, const std::function<bool()>& condition) {
    for (const double end = Time::Real() + seconds; !condition();
         QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents))
        if (Time::Real() >= end)
            return false;
    return true;
}

/// Says words and measures how long after each `heardAt` follows.
void MeasureWords(benchmark::State& state, const std::atomic<Moment>& heardAt) {
    Mouth& mouth = Devices::Get().mouth;
    for (auto _ : state) {
        Await(1, [] { return false; });
        const Moment before = mouth.saidAt;
        mouth.isAsked = true;
        if (!Await(5, [&] { return mouth.saidAt.load() != before && heardAt.load() > mouth.saidAt.load(); })) {
            state.SkipWithError("A word was lost.");
            return;
        }
        state.SetIterationTime(std::chrono::duration<double>(heardAt.load() - mouth.saidAt.load()).count());
    }
}

void BareDevices(benchmark::State& state) {
    Devices::Get();
    QAudioFormat format;
    format.setSampleRate(Mixer::SampleRate);
    format.setChannelCount(1);
    format.setSampleFormat(QAudioFormat::Float);
    QAudioSource source(DefaultInput(), format);
    source.setBufferSize(960 * sizeof(float));
    QIODevice* stream = source.start();
    std::atomic<Moment> heardAt{};
    QObject::connect(stream, &QIODevice::readyRead, [&] {
        std::array<float, 4800> samples;
        while (const qint64 size = stream->read(reinterpret_cast<char*>(samples.data()), sizeof(samples)))
            if (HasWord(std::span(samples).first(size_t(size) / sizeof(float))))
                heardAt = Time::Steady();
    });
    MeasureWords(state, heardAt);
    source.stop();
}

struct RecordingSource : ISharedVoiceCaptureSource {
    explicit RecordingSource(std::shared_ptr<Microphone::Recording> recording) : recording(std::move(recording)) {}
    ~RecordingSource() override { recording->Close(); }
    Result Read(std::span<float> frame) override { return recording->Read(frame); }
    bool IsRunning() const override { return recording->CurrentState() != Microphone::State::Ended; }
    void DiscardPending() override { recording->DiscardPending(); }

    const std::shared_ptr<Microphone::Recording> recording;
};

void MouthToEar(benchmark::State& state) {
    Devices& devices = Devices::Get();
    const QUuid epoch(1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1);
    SharedVoicePlayback playback(epoch, {});
    playback.BindSpeaker(Seat);
    playback.SetOutputEnabled(true);
    const SharedVoiceOutputPump output(
        std::make_unique<VoiceOutput>(devices.ear.table, SharedVoiceRoute::Auto),
        [&](std::span<float> frame) { playback.Render(frame, Mixer::SampleRate); }, SharedVoiceRoute::Auto);

    // The canceller would take the mouth for an echo.
    const SharedVoiceInputOptions options{.HardwareAgc = false, .EchoCancellation = false, .NoiseSuppression = false};
    Microphone microphone;
    SharedVoiceCaptureAuthorization authorization;
    std::mutex gate;
    std::vector<SharedVoiceReceivedFrame> sent;
    quint64 sequence = 0;
    SharedVoiceCapturePump input(
        std::make_unique<RecordingSource>(microphone.Open(options, devices.mixer.Played())),
        std::make_unique<SharedVoicePacketizer>(Seat, 5, 1200, 12'000, 10), authorization, authorization.BeginSession(),
        [&](QByteArrayView payload, int, Moment created) {
            const std::lock_guard lock(gate);
            sent.push_back({payload.toByteArray(), epoch, Seat, 1, ++sequence, Time::Steady(), created});
        },
        options);
    QTimer frame;
    frame.callOnTimeout([&] {
        authorization.Renew();
        const std::lock_guard lock(gate);
        for (const SharedVoiceReceivedFrame& each : std::exchange(sent, {}))
            playback.Enqueue(each);
    });
    frame.start(16);

    Await(double(state.range(0)), [] { return false; });
    MeasureWords(state, devices.ear.heardAt);
}

/// A second in which nobody speaks, with the table's voice or without: the difference is what it costs.
void Silence(benchmark::State& state) {
    Devices& devices = Devices::Get();
    SharedVoicePlayback playback(QUuid(1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1), {});
    playback.SetOutputEnabled(true);
    for (int seat = 0; seat < 17; ++seat)
        playback.BindSpeaker(seat);
    std::optional<SharedVoiceOutputPump> output;
    if (state.range(0))
        output.emplace(
            std::make_unique<VoiceOutput>(devices.ear.table, SharedVoiceRoute::Auto),
            [&](std::span<float> frame) { playback.Render(frame, Mixer::SampleRate); }, SharedVoiceRoute::Auto);
    for (auto _ : state)
        Await(1, [] { return false; });
}

BENCHMARK(Silence)->Arg(0)->Arg(1)->MeasureProcessCPUTime()->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK(BareDevices)->UseManualTime()->Iterations(Words)->Unit(benchmark::kMillisecond);
BENCHMARK(MouthToEar)->Arg(0)->Arg(600)->UseManualTime()->Iterations(Words)->Unit(benchmark::kMillisecond);

} // namespace
