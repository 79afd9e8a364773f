#include "rooms/watch/RunningGames.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Matchmaker.h"
#include "localserver/rooms/Room.h"
#include "net/Notices.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

constexpr auto ActiveCall = "services/IsRunnedGamesActive";

class RunningGamesTest : public RoomsClient {
public:
    void Answer(const QString& call, const QString& body) { Https().SetFault(call, Local::Fault::Status(200, body)); }
    void List(const QList<RunnedGame>& games) {
        Answer("services/SelectRunnedGames", WriteRecord(games));
        Tap("runningGames");
        Reach("watchGame");
    }
    QStringList Listed() const {
        QStringList names;
        for (const RunnedGameItem* row : componentsInChildren<RunnedGameItem>(stage->DesignArea()))
            names.append(textOf(row->txtRoomName));
        return names;
    }
};

TEST_F(RunningGamesTest, ThePageOpensOnlyWithKeysAndGames) {
    LaunchToMainPage();
    GameState::instance->baseINFO.KeyViewGame = 2;
    GameState::instance->CashUserData->Key = 1;
    Tap("runningGames");
    EXPECT_TRUE(Shows("کلید کافی ندارید"));
    GameState::instance->CashUserData->Key = 2;
    Tap("runningGames");
    ExpectText("اتاقی پیدا نشد!");
    EXPECT_FALSE(RunningGames::instance->IsActive());
}

TEST_F(RunningGamesTest, StaffSeeTheRequestsAndTheMostAskedForFirst) {
    LaunchToMainPage();
    const QDateTime start = Time::UtcNow();
    const QList<RunnedGame> games{{.name = "<b>کافه نادری</b>", .senario = 3, .dateStart = start},
                                  {.name = "شب یلدا", .senario = 12, .adminRequestCount = 4, .dateStart = start},
                                  {.name = "میز آخر", .senario = 5, .dateStart = start}};
    List(games);
    EXPECT_THAT(Listed(), testing::ElementsAre("کافه نادری", "شب یلدا", "میز آخر"));
    EXPECT_TRUE(Shows("سناریو شماره 12"));
    NewScenariosClient::ScenarioCatalogState::Combined().Apply(
        {.Accepted = true,
         .Features = {"ordered-state", "generic-ability", "dynamic-panel"},
         .Scenarios = {{.ScenarioId = 12, .DisplayName = "دنتیست"}}});
    EXPECT_TRUE(Shows("دنتیست"));
    NewScenariosClient::ScenarioCatalogState::Combined().Reset();
    EXPECT_FALSE(FindShown("adminRequests"));

    Click("back");
    GameState::instance->CashUserData->AccType = 2;
    List(games);
    EXPECT_THAT(Listed(), testing::ElementsAre("شب یلدا", "کافه نادری", "میز آخر"));
    EXPECT_TRUE(FindShown("adminRequests"));
    Look("running-games");

    Answer("services/SelectRunnedGames", "[]");
    RunningGames::instance->ShowRunnedGamesPage();
    ExpectText("اتاقی پیدا نشد!");
    EXPECT_FALSE(RunningGames::instance->IsActive());
}

TEST_F(RunningGamesTest, OfHundredsOfGamesOnlyThoseInSightHaveRows) {
    LaunchToMainPage();
    QList<RunnedGame> games(400, RunnedGame{.dateStart = Time::UtcNow()});
    games.last().name = "میز آخر";
    List(games);
    EXPECT_LT(Listed().size(), games.size());
    Expect("the last game", [&] {
        Wheel({540, 1000}, -200);
        return FindShown("میز آخر") != nullptr;
    });
}

TEST_F(RunningGamesTest, APressThatBeganOnOneGameDoesNotEndOnAnother) {
    LaunchToMainPage();
    List({{.name = "first", .guid = "1"}});
    Press(centreOf(Reach("watchGame")));
    Answer("services/SelectRunnedGames", WriteRecord(QList<RunnedGame>{{.name = "second", .guid = "2"}}));
    RunningGames::instance->ShowRunnedGamesPage();
    ExpectText("second");
    Release();
    PassNotice();
    EXPECT_TRUE(Https().Requests(ActiveCall).isEmpty());
}

TEST_F(RunningGamesTest, AnEndedGameOrAnUnreadableRoomIsToldAndNothingConnects) {
    LaunchToMainPage();
    const QString noRecord = GameState::instance->encrypt.EncryptToString("a|b|c^");
    const std::tuple<const char*, QString, const char*> cases[] = {
        {"0", noRecord, "بازی به اتمام رسیده است!"},
        {"1", noRecord, "خطا در ارتباط اینترنتی شما!"},
        {"1", "not Base64 !", "خطا در ارتباط اینترنتی شما!"},
        {"1", "", "خطا در ارتباط اینترنتی شما!"},
    };
    for (const auto& [active, room, notice] : cases) {
        Https().ClearFaults();
        Answer(ActiveCall, active);
        List({{.name = "game", .roomDefenation = room}});
        Click("watchGame");
        ExpectText(notice);
        EXPECT_FALSE(Network().roomConnection);
        PassNotice();
        Tap("back");
    }
}

TEST_F(RunningGamesTest, WatchingAsksOnceAtATimeAndAgainAfterAFailure) {
    LaunchToMainPage();
    Local::Room& room = OpenRoom({.record = {.name = "جام شبانه", .RoomLocationIndex = 2}}, 10);
    driver.Use(room);
    driver.StartGame();
    Tap("runningGames");

    Https().SetFault(ActiveCall, Local::Fault::Dropped());
    Tap("watchGame");
    ExpectText("ارتباط اینترنتی");
    PassNotice();
    Https().ClearFaults();
    const qsizetype asked = Https().Requests(ActiveCall).size();
    Tap("watchGame");
    Find<RunnedGameItem>()->Watch();

    Expect("a viewer's place", [&] { return Network().ViewGameMode && room.ViewerCount() == 1; });
    EXPECT_EQ(Https().Requests(ActiveCall).size(), asked + 1);
    EXPECT_EQ(Network().roomConnection->roomDetail.roomIdentity, room.Record().roomIdentity);
}

TEST_F(RunningGamesTest, TheLoaderOfAWatchedGameOutlastsTheCallAndGoesAfterSevenSeconds) {
    LaunchToMainPage();
    Local::Room& silent = OpenRoom({.record = {.name = "جام شبانه"}}, 10);
    driver.Use(silent);
    driver.StartGame();
    // It takes the login, and says no more.
    silent.intercept = [](const Local::Peer& peer, auto&) { return peer.account != nullptr; };
    Tap("runningGames");
    Tap("watchGame");
    Expect("the login", [] { return Network().IsRoomLinkUp(); });
    Advance(6, 0.25);
    EXPECT_TRUE(UIManager::instance->GetLoaderVisible());
    Advance(1.5, 0.25);
    EXPECT_FALSE(UIManager::instance->GetLoaderVisible());
    EXPECT_TRUE(Network().roomConnection);

    Games().MatchmakerServer().intercept = [](auto&, auto&) { return true; };
    Tap("back");
    Tap("quickMatch");
    Tap("quickMatch1");
    Advance(Deadline::Seconds - 1, 0.25);
    EXPECT_TRUE(FindShown("leaveMatch")) << "the game that did not answer has ended a search";
    EXPECT_EQ(MusicPlayer::instance->state, MusicPlayer::Home);
}

TEST_F(RunningGamesTest, AWatchedGameThatNeverShowsLeavesThePlayerWhereTheyAre) {
    LaunchToMainPage();
    Local::Room& silent = OpenRoom({.record = {.name = "جام شبانه"}}, 10);
    driver.Use(silent);
    driver.StartGame();
    silent.intercept = [](auto&, auto&) { return true; };
    Tap("runningGames");
    Tap("watchGame");
    Expect("the link", [] { return Network().roomConnection && Network().roomConnection->isConnected; });
    Advance(7.5, 0.25);
    Tap("back");
    Tap("friends");
    Advance(Deadline::Seconds - 7, 0.25);
    EXPECT_TRUE(Shows(Notices::Unreachable));
    EXPECT_FALSE(Network().roomConnection);
    EXPECT_TRUE(FindShown("socialTabs"));
}

} // namespace
} // namespace Dravelin
