#include "game/tools/results/GameResaultItem.h"
#include "interaction/feedback/InteractionResultView.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "shell/UIManager.h"
#include "tests/interaction/InteractionTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class InteractionResults : public InteractionTest {
protected:
    InteractionResults() : InteractionTest("Interaction/GameScene", "ResultsPage {}") {
        view = componentInChildren<InteractionResultView>(scene);
        ScenarioCatalogState::Combined().Apply(
            {.Accepted = true,
             .Features = {"ordered-state", "generic-ability", "dynamic-panel"},
             .Scenarios = {
                 {.ScenarioId = 8,
                  .Roles = {{{.Id = 1, .Name = "پزشک"}, {.Id = 2, .Name = "رئیس"}, {.Id = 3, .Name = "جک"}}}}}});
        state.PublicState.Finished = true;
        state.Result = InteractionGameResult{
            .Winner = "City",
            .Winners = {0, 2},
            .Roles = {{0, 1, "City"}, {1, 2, "Deraz"}, {2, 3, "Independent"}, {3, 3, "Independent"}, {15, 1, "City"}},
            .PageIndex = 1,
            .PageCount = 2,
            .Works = {{0, "heal", 2}, {0, "heal", 4}, {1, "shot", 3}}};
    }
    ~InteractionResults() override { ScenarioCatalogState::Combined().Reset(); }

    void Finish() {
        Send();
        GameSession::instance->ShowResault();
        view->Apply(state);
        Frames(4);
    }
    static QList<GameResaultItem*> Rows() {
        return componentsInChildren<GameResaultItem>(UIManager::instance->panelResault);
    }

    InteractionResultView* view = nullptr;
};

TEST_F(InteractionResults, EveryMemberHasARowWithItsDeedsInWords) {
    Finish();
    ASSERT_EQ(Rows().size(), 4);
    EXPECT_EQ(textOf(Rows()[0]->txtCup), "…");
    EXPECT_TRUE(Shows("پیروزی شهروندان"));
    EXPECT_TRUE(Shows("دریافت عملکردها…"));

    Board().awards = {{.roomIdNumber = 0, .countGem = 15, .countCup = 30}};
    state.Result->PageIndex = 0;
    state.Result->Works = {{0, "heal", 1}};
    view->Apply(state);
    Picture("interaction-results");
    EXPECT_FALSE(Shows("دریافت عملکردها…"));
    EXPECT_EQ(textOf(Rows()[0]->txtCup), "30");
    EXPECT_EQ(Rows()[0]->parentInteractionWorks->childItems().size(), 1);
    EXPECT_TRUE(Shows(" × 3"));
}

TEST_F(InteractionResults, TheHeadlineNamesTheWinners) {
    const std::tuple<QString, QList<int>, QString> cases[] = {
        {"Deraz", {1}, "پیروزی تیم دراز"},
        {"Independent", {2, 3}, "پیروزی جک"},
        {"Independent", {0, 1}, "پیروزی پزشک، رئیس"},
        {"Independent", {}, "پایان بازی"},
        {"nobody", {1}, "پایان بازی"},
    };
    for (const auto& [winner, winners, headline] : cases) {
        state.Result->Winner = winner;
        state.Result->Winners = winners;
        Finish();
        EXPECT_TRUE(FindShown(headline)) << headline.toStdString();
    }
    Picture("interaction-results-other");
}

} // namespace
} // namespace Dravelin::NewScenariosClient
