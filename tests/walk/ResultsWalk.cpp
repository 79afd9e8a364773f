#include "localserver/rooms/Room.h"
#include "results/report/GameResultsPanel.h"
#include "tests/support/walk/GameClient.h"

namespace Dravelin {
namespace {

using Results::GameResultsPanel;

class ResultsWalk : public GameClient {
public:
    static GameResultsPanel& Panel() { return *GameResultsPanel::instance; }
};

TEST_F(ResultsWalk, FromAPlayedGameToItsScoresTheVoteAndTheHistory) {
    constexpr int detective = 2;
    LaunchToMainPage();
    StartOwnRoom(GameMode::Takavar, 10, detective);
    const QUuid game = driver.Room().Record().roomIdentity;
    PickRole();
    PlayToResults();
    Expect("the scoreboard", [] { return GameResultsPanel::instance && Panel().canRate; });
    Look("walk-results-01-scoreboard");
    Click("resultsTab1");
    Look("walk-results-02-score");
    Click("resultsTab2");
    Look("walk-results-03-statistics");

    Click("back");
    Reach("rating5");
    Expect("the vote's state", [&] { return FindShown("rating5")->isEnabled(); });
    Click("rating5");
    Look("walk-results-04-vote");
    Click("submitRating");
    ExpectText("رأی رضایت شما ثبت شد. ممنون!");
    Click("skipRating");
    Look("walk-results-05-classic");
    Click("closeResults");
    ReachMainPage();

    Tap("profile");
    Tap("history");
    Reach("pagedList");
    Look("walk-results-06-history");
    Click("ownResults");
    Expect("the results", [] { return Panel().hasOlder && !Panel().busy; });
    Look("walk-results-07-own-results");
    Click("result41");
    Expect("the game's scoreboard", [] { return Panel().canRate; });
    EXPECT_TRUE(Https().Requests("games/" + game.toString(QUuid::WithoutBraces)).size() > 2);
    Click("rateGame");
    ExpectText("رأی رضایت شما ثبت شده است.");
    Look("walk-results-08-voted");
    Key(Qt::Key_Back);
    Click("resultsHistory");
    Expect("the results", [] { return Panel().hasOlder && !Panel().busy; });
    Click("olderResults");
    Expect("the oldest games", [] { return !Panel().hasOlder && !Panel().busy; });
    Look("walk-results-09-older");
}

} // namespace
} // namespace Dravelin
