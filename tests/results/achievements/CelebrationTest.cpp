#include "results/achievements/ClaimCelebration.h"
#include "tests/support/SceneTest.h"

#include <private/qquickwindow_p.h>

namespace Dravelin::Achievements {
namespace {

class CelebrationTest : public SceneTest {
public:
    CelebrationTest() {
        Load("import Dravelin.Results\n"
             "Item { anchors.fill: parent; CelebrationOverlay { wallet: purse }\n"
             "Rectangle { id: purse; x: 40; y: 60; width: 100; height: 40 } }");
        celebration = componentsInChildren<ClaimCelebration>(stage->Scene()).value(0);
    }

    CompletionOf<void> Play(const QString& title, int gems = 1250) {
        const PersonalAchievement definition{.Code = "WINS_3", .Series = AchievementSeries::Wins, .Title = title};
        AchievementReceipt receipt;
        if (gems > 0)
            receipt.Rewards = {{.Type = AchievementReward::Diamond, .Amount = gems}};
        return Share(celebration->PlayAsync(definition, receipt, [this] { ++settled; }));
    }

    QPointer<ClaimCelebration> celebration;
    int settled = 0;
};

TEST_F(CelebrationTest, SettlesTheWalletAsTheGemsLandAndThenStandsStill) {
    const auto end = Play("برنده");
    celebration->Advance(2.7);
    EXPECT_EQ(settled, 0);
    EXPECT_TRUE(Shows("+1,250"));
    celebration->Advance(0.06);
    EXPECT_EQ(settled, 1);
    EXPECT_FALSE(end.IsDone());
    celebration->Advance(0.35);
    EXPECT_FALSE(isShown(celebration->element()));
    EXPECT_TRUE(RunUntil([&] { return end.IsDone(); }));
    EXPECT_EQ(settled, 1);

    celebration->duration = 6.2;
    Play("برنده", 0);
    EXPECT_FALSE(Shows("+"));
    celebration->Advance(5.4);
    EXPECT_EQ(settled, 1);
    celebration->Advance(0.2);
    EXPECT_EQ(settled, 2);
}

TEST_F(CelebrationTest, WhateverEndsItSettlesTheWalletOnce) {
    const auto first = Play("برنده");
    const auto second = Play("قهرمان");
    EXPECT_EQ(settled, 1);
    hide(stage->Scene());
    EXPECT_EQ(settled, 2);
    EXPECT_TRUE(RunUntil([&] { return first.IsDone() && second.IsDone(); }));
}

TEST_F(CelebrationTest, DrawsNothingOnceItHasEnded) {
    const auto isDrawn = [&] { return !QQuickWindowPrivate::get(stage->Window())->dirtyItemList; };
    Play("برنده");
    Advance(1);
    EXPECT_FALSE(isDrawn());
    Advance(2.5);
    Picture("achievements-celebrated");
    Advance(2);
    EXPECT_TRUE(isDrawn());
}

TEST_F(CelebrationTest, TypesTheTitleByWholeLetters) {
    const QString title = "مُمتازِ 👩‍🚀";
    Play(title);
    QSet<QString> seen;
    for (int step = 0; step < 130; ++step) {
        celebration->Advance(0.01);
        seen.insert(celebration->displayedTitle);
    }
    EXPECT_EQ(celebration->displayedTitle, title);
    EXPECT_EQ(seen, QSet<QString>({"", "مُ", "مُم", "مُمت", "مُمتا", "مُمتاز", "مُمتازِ", "مُمتازِ ", title}) -
                        QSet<QString>{"مُمتاز"});
}

} // namespace
} // namespace Dravelin::Achievements
