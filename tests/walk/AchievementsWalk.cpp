#include "results/achievements/ClaimCelebration.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class AchievementsWalk : public RoomsClient {};

TEST_F(AchievementsWalk, ClaimsAnAchievementWhoseGemsFlyIntoTheWallet) {
    LaunchToMainPage();
    const int gems = ServerAccount().profile.Gem;
    Tap("achievements");
    Reach("claim3");
    Look("achievements");
    Click("بردها");
    Tap("claim15");
    Reach("celebratedTitle");
    Advance(1);
    Look("achievements-claimed");
    Advance(0.6);
    Picture("achievements-flight", 0);
    const auto* celebration = Find<Achievements::ClaimCelebration>();
    Expect("the celebration's end", [&] { return !celebration->IsPlaying(); });
    EXPECT_EQ(textOf(Reach("pageGems")), QString::number(gems + 100));
    Look("achievements-wins");
    Click("back");
    EXPECT_EQ(textOf(Reach("mainGems")), QString::number(gems + 100));
}

} // namespace
} // namespace Dravelin
