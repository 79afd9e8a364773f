#include "media/achievements/AchievementItemUI.h"
#include "settings/GameState.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

TEST_F(SceneTest, MilestonesShowHowFarTheAccountHasCome) {
    QQuickItem* scene =
        Load("import Dravelin.Kept\nItem { anchors.fill: parent; Milestones { anchors.fill: parent } }");
    addComponent<GameState>(scene)->CashUserData = std::make_shared<LoginData>(LoginData{.Win = 42});
    Click("بردها");
    const auto rows = componentsInChildren<AchievementItemUI>(scene);
    ASSERT_EQ(rows.size(), 6);
    EXPECT_EQ(std::ranges::count_if(rows, [](const auto* row) { return isShown(row->ToggleEnabled); }), 3);
    EXPECT_EQ(numberOf(rows[3]->SliderProgress), 42);
    EXPECT_TRUE(Shows("100 بازی را ببرید"));
}

} // namespace
} // namespace Dravelin
