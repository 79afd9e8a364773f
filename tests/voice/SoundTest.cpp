#include "tests/support/core/CoreTest.h"
#include "voice/sound/SharedOpus.h"
#include "voice/sound/SharedPcmRing.h"
#include "voice/sound/SharedVoiceGain.h"
#include "voice/sound/SharedVoicePlaybackTransition.h"

#include <cmath>
#include <numeric>
#include <thread>

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::Pointwise;

std::vector<float> ReadAll(SharedPcmRing& ring, int rate = SharedPcmRing::SampleRate, size_t most = 100'000) {
    std::vector<float> samples(most);
    samples.resize(ring.Read(rate, samples));
    return samples;
}

TEST(SharedPcmRingTest, KeepsTheNewestSamplesAndMakesThemSound) {
    std::vector<float> ramp(1000);
    for (size_t index = 0; index < ramp.size(); ++index)
        ramp[index] = float(index) / 1000;
    SharedPcmRing ring(960);
    ring.Write(ramp);
    EXPECT_EQ(ring.Count(), 960);
    EXPECT_EQ(ring.DroppedSamples(), 40u);
    EXPECT_THAT(ReadAll(ring), Pointwise(testing::Eq(), std::span(ramp).last(960)));
    EXPECT_EQ(ring.Count(), 0);

    const float infinity = std::numeric_limits<float>::infinity();
    ring.Write(std::array{std::nanf(""), infinity, -infinity, 1.5f, -2.0f});
    EXPECT_THAT(ReadAll(ring), ElementsAre(0, 0, 0, 1, -1));

    ring.Write(ramp);
    ring.Clear();
    EXPECT_THAT(ReadAll(ring), ElementsAre());

    EXPECT_THROW(SharedPcmRing(959), std::invalid_argument);
    EXPECT_THROW(SharedPcmRing(240'001), std::invalid_argument);
}

TEST(SharedPcmRingTest, PlaysAtTheOutputsRate) {
    const std::array samples = {0.0f, 0.25f, 0.5f, 0.75f};
    SharedPcmRing ring(960);
    ring.Write(samples);
    EXPECT_THAT(ReadAll(ring, 24'000), ElementsAre(0, 0.5f));
    ring.Write(samples);
    EXPECT_THAT(ReadAll(ring, 96'000), ElementsAre(0, 0.125f, 0.25f, 0.375f, 0.5f, 0.625f, 0.75f, 0.75f));
    // The place between two samples is kept from one block to the next, and forgotten with what was cleared.
    ring.Write(samples);
    EXPECT_THAT(ReadAll(ring, 96'000, 3), ElementsAre(0, 0.125f, 0.25f));
    EXPECT_THAT(ReadAll(ring, 96'000, 2), ElementsAre(0.375f, 0.5f));
    ring.Clear();
    ring.Write(samples);
    EXPECT_THAT(ReadAll(ring, 96'000, 1), ElementsAre(0));
}

TEST(SharedPcmRingTest, OneThreadWritesWhileAnotherReads) {
    constexpr int Total = 192'000;
    SharedPcmRing ring(4800);
    std::thread writer([&] {
        std::array<float, 480> block;
        for (int written = 0; written < Total;) {
            if (ring.Count() > 4000) {
                std::this_thread::yield();
                continue;
            }
            for (float& sample : block)
                sample = float(++written) / Total;
            ring.Write(block);
        }
    });
    int read = 0;
    int wrong = 0;
    for (std::array<float, 100> block; read < Total; std::this_thread::yield())
        for (const float sample : std::span(block).first(ring.Read(SharedPcmRing::SampleRate, block)))
            wrong += sample != float(++read) / Total;
    writer.join();
    EXPECT_EQ(wrong, 0);
}

TEST(SharedVoicePlaybackTransitionTest, FadesWithinFiveMilliseconds) {
    for (const auto [rate, fadeIn, fadeOut] : {std::tuple(48'000, 241, 240), {44'100, 221, 221}, {8000, 41, 40}}) {
        SharedVoicePlaybackTransition transition;
        float last = 0;
        int samples = 0;
        for (float sample = 0; sample < 0.5f; ++samples, last = sample) {
            sample = transition.Apply(0.5f, true, rate);
            EXPECT_GT(sample, last);
        }
        EXPECT_EQ(samples, fadeIn) << rate;
        for (samples = 0; transition.HasTail(); ++samples, last = transition.Apply(0, false, rate))
            EXPECT_GT(last, 0);
        EXPECT_EQ(samples, fadeOut) << rate;
        EXPECT_EQ(last, 0);
    }
}

/// The factor that a frame of this loudness gets, at its second half, whose samples are `peak`.
float FactorFor(SharedVoiceGain& gain, float peak) {
    std::vector<float> frame(960, peak);
    gain.Process(frame);
    return frame[480] / peak;
}

TEST(SharedVoiceGainTest, FollowsItsOptions) {
    const auto factorOf = [](const SharedVoiceInputOptions& options, float peak) {
        SharedVoiceGain gain(options);
        return FactorFor(gain, peak);
    };
    EXPECT_FLOAT_EQ(factorOf({}, 0.5f), 1.1f);
    EXPECT_FLOAT_EQ(factorOf({}, 1), 1) << "clipped";
    EXPECT_FLOAT_EQ(factorOf({.NoiseGate = true}, 0.0004f), 0.0825f);
    EXPECT_FLOAT_EQ(factorOf({.NoiseGate = true}, 0.0006f), 1.1f);
    EXPECT_FLOAT_EQ(factorOf({.Limiter = true, .GainMultiplier = 1.5f}, 0.9f), 0.95f / 0.9f);

    // Up slowly, down fast, and no further than the peak allows.
    SharedVoiceGain gain({.AdaptiveGain = true});
    EXPECT_NEAR(FactorFor(gain, 0.05f), 1.1 * 1.1052, 0.001);
    for (int frame = 0; frame < 100; ++frame)
        FactorFor(gain, 0.05f);
    EXPECT_NEAR(FactorFor(gain, 0.05f), 1.1 * 2, 0.001);
    EXPECT_NEAR(FactorFor(gain, 0.2f), 1.1 * (2 - 1.5 * 0.5507), 0.001);
    gain.SetOptions({.AdaptiveGain = true, .GainMultiplier = 16, .TargetRms = 1});
    for (int frame = 0; frame < 100; ++frame)
        FactorFor(gain, 0.08f);
    EXPECT_NEAR(gain.Peak(), 0.95, 0.001);
}

TEST(SharedVoiceGainTest, RefusesAbsurdOptionsAndSurvivesAbsurdSound) {
    const float nan = std::nanf("");
    for (const SharedVoiceInputOptions& options : {SharedVoiceInputOptions{.GainMultiplier = 16.5f},
                                                   {.TargetRms = nan},
                                                   {.MinimumGain = 9},
                                                   {.MaximumGain = 33},
                                                   {.MaximumFramesPerPoll = 0}})
        EXPECT_THROW(SharedVoiceGain{options}, std::invalid_argument);

    SharedVoiceGain gain({});
    std::array frame = {nan, std::numeric_limits<float>::infinity(), 0.5f};
    gain.Process(frame);
    EXPECT_THAT(frame, ElementsAre(0, 0, testing::FloatEq(0.55f)));
    EXPECT_FLOAT_EQ(gain.Peak(), 0.55f);
    EXPECT_FLOAT_EQ(gain.Rms(), 0.55f / std::sqrt(3.0f));
}

TEST(SharedOpusTest, SpeechComesThrough) {
    SharedOpusEncoder encoder(12'000, 10, SharedOpusEncoder::LargestPacket);
    SharedOpusDecoder decoder;
    std::array<float, 960> frame;
    std::array<float, 960> heard;
    std::array<char, SharedOpusEncoder::LargestPacket> packet;
    for (int count = 0; count < 10; ++count) {
        for (size_t index = 0; index < frame.size(); ++index)
            frame[index] = 0.5f * std::sin(float(index) / 960 * 8 * 2 * std::numbers::pi_v<float>);
        const int length = encoder.Encode(frame, packet);
        EXPECT_LE(length, 100);
        ASSERT_EQ(decoder.Decode({packet.data(), length}, heard), heard.size());
    }
    EXPECT_NEAR(std::ranges::max(heard), 0.5, 0.1);

    // Two packets are lost, and the next may repeat some of it.
    const int length = encoder.Encode(frame, packet);
    for (const bool fec : {false, true}) {
        std::array<float, 1920> gap{};
        EXPECT_EQ(fec ? decoder.Decode({packet.data(), length}, gap, fec) : decoder.DecodeLostFrame(gap), gap.size());
        EXPECT_GT(std::ranges::max(gap), 0.1) << "It goes on as before.";
        // Right after a loss, Opus 1.5 would make up almost nothing for the next one.
        for (int count = 0; count < 5; ++count)
            EXPECT_EQ(decoder.Decode({packet.data(), length}, heard), heard.size());
    }
    EXPECT_TRUE(QByteArray(SharedOpusCodec::GetVersion()).contains("opus"));

    // A frame must have a length that Opus knows; a packet fits the space there is, or the caller's limit.
    EXPECT_THROW(encoder.Encode(std::vector<float>(1000), packet), std::runtime_error);
    EXPECT_LE(encoder.Encode(frame, std::span(packet).first(20)), 20);
    EXPECT_LE(SharedOpusEncoder(512'000, 0, 30).Encode(frame, packet), 30);
}

TEST(SharedOpusTest, BrokenPacketsAndSettingsAreRefused) {
    SharedOpusDecoder decoder;
    std::array<float, 960> heard;
    QByteArray fortyMilliseconds(400, '\0');
    fortyMilliseconds.resize(
        SharedOpusEncoder(12'000, 5, 400)
            .Encode(std::vector<float>(1920), {fortyMilliseconds.data(), size_t(fortyMilliseconds.size())}));
    for (const QByteArray& packet : {QByteArray(), QByteArray("\xff\xff\xff"), fortyMilliseconds})
        EXPECT_EQ(decoder.Decode(packet, heard), 0u) << packet.toHex().toStdString();

    EXPECT_THROW(SharedOpusEncoder(0, 5, 400), std::invalid_argument);
    EXPECT_THROW(SharedOpusEncoder(512'001, 5, 400), std::invalid_argument);
    EXPECT_THROW(SharedOpusEncoder(12'000, 11, 400), std::invalid_argument);
    EXPECT_THROW(SharedOpusEncoder(12'000, 5, 4001), std::invalid_argument);
}

} // namespace
} // namespace Dravelin
