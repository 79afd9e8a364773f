#include "engine/sound/VoiceOutput.h"

#include <gmock/gmock.h>

namespace Dravelin {
namespace {

constexpr size_t FrameSamples = 960;

class VoiceOutputTest : public testing::Test {
public:
    void Speak(int frames = 1, float level = 0.5f) {
        for (; frames > 0; --frames)
            output->Write(std::vector<float>(FrameSamples, level));
    }
    std::vector<float> Play(size_t samples = FrameSamples) {
        std::vector<float> block(samples);
        mixer.Render(block);
        return block;
    }

    Mixer mixer;
    std::optional<VoiceOutput> output{std::in_place, mixer, SharedVoiceRoute::Auto};
};

TEST_F(VoiceOutputTest, TheQueueStaysShortThoughTheClocksDrift) {
    for (const int samplesTaken : {FrameSamples + 1, FrameSamples - 1}) {
        output.reset();
        output.emplace(mixer, SharedVoiceRoute::Auto);
        Speak(3);
        int gaps = 0;
        for (int second = 0; second < 600; ++second)
            for (int frame = 0; frame < 50; ++frame) {
                Speak();
                gaps += Play(size_t(samplesTaken)).back() != 0.5f && second > 0;
            }
        EXPECT_EQ(gaps, 0);
        const std::vector<float> rest = Play(48'000);
        EXPECT_NEAR(double(std::ranges::count(rest, 0.5f)), 0.02 * 48'000, 0.01 * 48'000);
    }
}

TEST_F(VoiceOutputTest, ForgettingSpeechLeavesMusicAlone) {
    mixer.Start(std::make_shared<std::vector<float>>(1, 0.25f), 0, true, 1);
    Speak(3);
    EXPECT_EQ(Play().back(), 0.75f);
    output->Flush();
    EXPECT_EQ(Play().back(), 0.25f);
}

TEST_F(VoiceOutputTest, TheEarpieceIsQuieterUntilTheRouteIsGivenUp) {
    const auto loudness = [this] {
        Speak(3);
        Play();
        return Play().back();
    };
    EXPECT_EQ(loudness(), 0.5f);
    EXPECT_TRUE(output->SetRoute(SharedVoiceRoute::Earpiece));
    EXPECT_LE(loudness(), 0.2f);
    output.reset();
    output.emplace(mixer, SharedVoiceRoute::Speaker);
    EXPECT_EQ(loudness(), 0.5f);
}

} // namespace
} // namespace Dravelin
