#include "shell/UIManager.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

class Swipes : public LobbyTest {
public:
    Swipes() {
        room.SitDown();
        room.TakeSent();
    }
};

TEST_F(Swipes, LengthAndDirectionDecide) {
    const std::pair<QPointF, QStringList> cases[] = {
        {{0, -169}, {}},        {{0, -170}, {"lik^3"}},   {{0, -400}, {"lik^3"}}, {{0, -401}, {}},
        {{20, 200}, {"dlk^3"}}, {{200, -200}, {"hdu^3"}}, {{-200, 0}, {}},
    };
    for (const auto& [stroke, sent] : cases) {
        EXPECT_FALSE(isShown(UIManager::instance->emojiPanelLobby));
        Swipe(stroke);
        EXPECT_EQ(room.TakeSent(), sent) << stroke.x() << ", " << stroke.y();
        Advance(3.1, 0.1);
    }
    EXPECT_TRUE(isShown(UIManager::instance->emojiPanelLobby));
}

TEST_F(Swipes, ATapTellsHowToReact) {
    Swipe({0, -60});
    EXPECT_THAT(room.TakeSent(), testing::IsEmpty());
    EXPECT_THAT(textOf(FindShown("toast")).toStdString(), testing::HasSubstr("بکشید"));
}

TEST_F(Swipes, AReactionLocksTheStrokesForThreeSecondsAndTheButtonsForLess) {
    Swipe({0, -200});
    Advance(2, 0.1);
    Click("dislike");
    Swipe({200, 0});
    EXPECT_THAT(room.TakeSent(), ElementsAre("lik^3"));

    Advance(0.4, 0.1);
    Click("dislike");
    EXPECT_THAT(room.TakeSent(), ElementsAre("dlk^3"));

    hide(UIManager::instance->panelCustomRoomLobbye);
    Advance(3, 0.1);
    show(UIManager::instance->panelCustomRoomLobbye);
    Swipe({200, 0});
    EXPECT_THAT(room.TakeSent(), ElementsAre("hdu^3"));
}

TEST_F(Swipes, InAGameTheyAreGameCommands) {
    PlayGame();
    Swipe({0, 200});
    EXPECT_THAT(room.TakeCommands(), ElementsAre("dlk`3"));
    Advance(3.1, 0.1);
    Swipe({-200, 0});
    EXPECT_TRUE(isShown(UIManager::instance->emojiPanel));
}

} // namespace
} // namespace Dravelin
