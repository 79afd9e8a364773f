#include "engine/sound/Mixer.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

Samples SamplesOf(std::vector<float> values) {
    return std::make_shared<std::vector<float>>(std::move(values));
}

std::array<float, 4> Block(Mixer& mixer) {
    std::array<float, 4> block;
    mixer.Render(block);
    return block;
}

TEST(Mixer, AddsVoicesLoopsThemAndNeverOverflows) {
    Mixer mixer;
    mixer.Start(SamplesOf({1, 0.5}), 0, false, 1);
    const Mixer::Voice loop = mixer.Start(SamplesOf({0, 0.5, -1}), 1, true, 0.5);
    EXPECT_THAT(Block(mixer), ElementsAre(1, 0, 0, 0.25));
    mixer.Stop(loop);
    Block(mixer);
    EXPECT_THAT(Block(mixer), testing::Each(0));
}

TEST(Mixer, AVoiceThatEndedCannotStopTheOneThatTookItsPlace) {
    Mixer mixer;
    const Mixer::Voice ended = mixer.Start(SamplesOf({1}), 0, false, 1);
    Block(mixer);
    mixer.Start(SamplesOf({0.5}), 0, true, 1);
    mixer.Stop(ended);
    mixer.SetVolume(ended, 0);
    EXPECT_THAT(Block(mixer), testing::Each(0.5));
}

TEST(Mixer, VoicesComeAndGoWhileAnotherThreadRenders) {
    Mixer mixer;
    {
        const std::jthread output([&](std::stop_token stop) {
            while (!stop.stop_requested())
                Block(mixer);
        });
        for (int round = 0; round < 20'000; ++round) {
            const Mixer::Voice voice = mixer.Start(SamplesOf({1, 1, 1}), 0, round % 2, 1);
            mixer.SetVolume(voice, 0.5);
            mixer.Stop(voice);
        }
    }
    Block(mixer);
    EXPECT_THAT(Block(mixer), testing::Each(0));
}

struct Hum : ILiveSound {
    void Render(std::span<float> block) noexcept override {
        std::ranges::fill(block, 0.5f);
        isRendered = true;
    }
    std::atomic<bool> isRendered = false;
};

TEST(Mixer, ALiveSoundIsLeftAloneOnceItIsRemoved) {
    Mixer mixer;
    const std::jthread output([&](std::stop_token stop) {
        while (!stop.stop_requested())
            Block(mixer);
    });
    for (int round = 0; round < 200; ++round) {
        Hum hum;
        ASSERT_TRUE(mixer.Add(hum));
        if (round % 2)
            while (!hum.isRendered)
                std::this_thread::yield();
        mixer.Remove(hum);
    }
}

} // namespace
} // namespace Dravelin
