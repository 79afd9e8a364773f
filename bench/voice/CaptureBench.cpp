// A minute of one player's speech on its way out: gain, encoding, packing and signing, next to bare encoding.

#include "voice/capture/SharedVoicePacketizer.h"
#include "voice/sound/SharedVoiceGain.h"
#include "voice/wire/SharedVoiceWire.h"

#include <benchmark/benchmark.h>
#include <opus.h>

#include <random>

using namespace Dravelin;

namespace {

constexpr int Frames = 60 * 50;
constexpr int Bitrate = 12'000;
constexpr int Complexity = 10;
constexpr size_t FrameSamples = SharedVoicePacketizer::FrameSamples;

/// A minute of a noisy voice.
const std::vector<float>& Speech() {
    static const std::vector<float> speech = [] {
        std::minstd_rand random;
        std::vector<float> samples(Frames * FrameSamples);
        double phase = 0;
        for (float& sample : samples) {
            phase += 0.02 + 0.01 * std::sin(phase / 50);
            sample = 0.3f * float(std::sin(phase) + std::sin(3 * phase) / 3) + float(random() % 100) / 2000;
        }
        return samples;
    }();
    return speech;
}

std::span<const float> Frame(int index) {
    return std::span(Speech()).subspan(size_t(index) * FrameSamples, FrameSamples);
}

void Send(benchmark::State& state) {
    // Made before the first round, which it is no part of.
    Speech();
    const SharedVoiceKey key(QByteArray(SharedVoiceKey::Size, 'k'));
    std::array<float, FrameSamples> frame;
    qsizetype bytes = 0;
    for (auto _ : state) {
        SharedVoiceGain gain({});
        SharedVoicePacketizer packetizer(3, 5, 1200, Bitrate, Complexity);
        quint64 sequence = 0;
        const auto sign = [&](QByteArrayView payload, int frames) {
            const SharedVoiceHeader header{.Kind = SharedVoiceKind::Audio,
                                           .RoomEpoch = QUuid(1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1),
                                           .SessionId = 1,
                                           .Seat = 3,
                                           .Sequence = ++sequence,
                                           .PayloadLength = quint16(payload.size()),
                                           .FrameCount = quint16(frames),
                                           .TimeAnchorId = 1};
            bytes += SharedVoiceWire::Encode(header, payload, key).size();
        };
        for (int index = 0; index < Frames; ++index) {
            std::ranges::copy(Frame(index), frame.begin());
            gain.Process(frame);
            packetizer.Push(frame, true, sign);
        }
        if (sequence != Frames / 5)
            state.SkipWithError("Not all was sent.");
    }
    benchmark::DoNotOptimize(bytes);
}

void BareEncoding(benchmark::State& state) {
    std::array<uchar, 400> packet;
    qint64 bytes = 0;
    for (auto _ : state) {
        const auto encoder = std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)>(
            opus_encoder_create(48'000, 1, OPUS_APPLICATION_VOIP, nullptr), opus_encoder_destroy);
        opus_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(Bitrate));
        opus_encoder_ctl(encoder.get(), OPUS_SET_COMPLEXITY(Complexity));
        opus_encoder_ctl(encoder.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_VOICE));
        for (int index = 0; index < Frames; ++index)
            bytes += opus_encode_float(encoder.get(), Frame(index).data(), FrameSamples, packet.data(), packet.size());
    }
    benchmark::DoNotOptimize(bytes);
}

BENCHMARK(Send)->Unit(benchmark::kMillisecond);
BENCHMARK(BareEncoding)->Unit(benchmark::kMillisecond);

} // namespace
