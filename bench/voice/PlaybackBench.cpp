// A minute in which 17 speakers talk at once, played by SharedVoicePlayback and by bare libopus, which only decodes and
// clips. The CPU time of all threads counts.

#include "core/Time.h"
#include "tests/voice/VoiceSamples.h"
#include "voice/playback/SharedVoicePlayback.h"
#include "voice/sound/SharedPcmRing.h"

#include <benchmark/benchmark.h>
#include <opus.h>

#include <random>

using namespace Dravelin;

namespace {

constexpr int Speakers = 17;
constexpr int FramesPerPacket = 5;
constexpr int PacketsPerMinute = 60 * 50 / FramesPerPacket;
constexpr size_t FrameSamples = 960;

/// A minute of a noisy voice, in packets of 100 ms.
const std::vector<QByteArrayList>& Speech() {
    static const std::vector<QByteArrayList> speech = [] {
        SharedOpusEncoder encoder(12'000, 10, 400);
        std::minstd_rand random;
        std::vector<float> pcm(FrameSamples);
        std::vector<QByteArrayList> packets(PacketsPerMinute);
        double phase = 0;
        for (QByteArrayList& packet : packets)
            for (int frame = 0; frame < FramesPerPacket; ++frame) {
                for (float& sample : pcm) {
                    phase += 0.02 + 0.01 * std::sin(phase / 50);
                    sample = 0.3f * float(std::sin(phase) + std::sin(3 * phase) / 3) + float(random() % 100) / 2000;
                }
                QByteArray bytes(400, '\0');
                bytes.resize(encoder.Encode(pcm, {bytes.data(), size_t(bytes.size())}));
                packet += bytes;
            }
        return packets;
    }();
    return speech;
}

void PlaySpeakers(benchmark::State& state) {
    const QUuid epoch(1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1);
    std::vector<QByteArrayList> payloads(Speakers);
    for (int seat = 0; seat < Speakers; ++seat)
        for (const QByteArrayList& frames : Speech())
            payloads[size_t(seat)] += Payload(seat, frames);

    std::array<float, 480> mix;
    for (auto _ : state) {
        SharedVoicePlayback playback(epoch, {});
        playback.SetOutputEnabled(true);
        for (int seat = 0; seat < Speakers; ++seat)
            playback.BindSpeaker(seat);
        for (quint64 sequence = 1; sequence <= PacketsPerMinute; ++sequence) {
            Time::Advance(0.08);
            const auto now = Time::Steady();
            for (int seat = 0; seat < Speakers; ++seat)
                playback.Enqueue({payloads[size_t(seat)][qsizetype(sequence) - 1], epoch, seat, 1, sequence, now, now});
            Time::Advance(0.02);
            while (playback.DecodedFrames() < sequence * Speakers * FramesPerPacket)
                std::this_thread::sleep_for(std::chrono::microseconds(200));
            for (size_t played = 0; played < FramesPerPacket * FrameSamples; played += mix.size())
                playback.Render(mix, SharedPcmRing::SampleRate);
        }
        if (playback.DroppedPackets() != 0 || std::ranges::max(mix) == 0)
            state.SkipWithError("Not all was played.");
    }
}

void BareOpus(benchmark::State& state) {
    const auto decoder = std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)>(opus_decoder_create(48'000, 1, nullptr),
                                                                              opus_decoder_destroy);
    std::array<float, FrameSamples> pcm;
    float clip = 0;
    qint64 samples = 0;
    for (auto _ : state)
        for (int seat = 0; seat < Speakers; ++seat)
            for (const QByteArrayList& packet : Speech())
                for (const QByteArray& frame : packet) {
                    samples += opus_decode_float(decoder.get(), reinterpret_cast<const uchar*>(frame.data()),
                                                 int(frame.size()), pcm.data(), FrameSamples, 0);
                    opus_pcm_soft_clip(pcm.data(), FrameSamples, 1, &clip);
                }
    benchmark::DoNotOptimize(samples);
}

BENCHMARK(PlaySpeakers)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BareOpus)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

} // namespace
