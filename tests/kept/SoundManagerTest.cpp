#include "kept/media/SoundManager.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

/// The loudest sample of the next tenth of a second.
float Peak(TestStage& stage) {
    EXPECT_TRUE(stage.WaitFor([] { return !BackgroundWork::Any(); }));
    stage.Frames();
    std::vector<float> block(Mixer::SampleRate / 10);
    Mixer::Current().Render(block);
    return std::ranges::max(block);
}

TEST_F(SceneTest, TheSoundManagerKeepsItsBackgroundAcrossModesAndHoldsAllSoundWhilePaused) {
    phone->audible = true;
    Load(R"(import Dravelin.Kept
            Item { SoundManager { clipGame: "home"; clipJump: "click" } })");
    SoundManager& sounds = *SoundManager::instance;
    sounds.PlayFX_Dodge();
    EXPECT_EQ(Peak(*this), 0) << "an event without a clip is silent";
    sounds.PauseSounds(true);
    sounds.PlayFX_Jump();
    EXPECT_EQ(Peak(*this), 0);
    sounds.PauseSounds(false);
    EXPECT_GT(Peak(*this), 0.1);

    sounds.StartLobbyMode();
    EXPECT_EQ(sounds.player.Volume(), sounds.mixerLobby);
    Advance(1);
    sounds.StartGameMode();
    EXPECT_EQ(sounds.player.Clip().Path().section('/', -2), "music/home.ogg");
    EXPECT_EQ(sounds.player.Volume(), sounds.mixerGame);
    EXPECT_NEAR(sounds.player.Position(), 1, 0.05);
}

} // namespace
} // namespace Dravelin
