#include "app/menu/achievements/AchivementManager.h"
#include "app/menu/achievements/RewardList.h"
#include "app/menu/badges/LegacyBadgeClient.h"
#include "app/menu/badges/PanelAchivementBinder.h"
#include "app/menu/history/PanelGameHistoryBinder.h"
#include "app/menu/leaderboard/Leaderboard.h"
#include "game/tools/UserPropertiesManager.h"
#include "localserver/rooms/Room.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "table/cards/LobbyItem.h"
#include "talk/room/ZVoip.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

using Local::Fault;
using Local::Response;

using BadgeClient = SceneTest;

TEST_F(BadgeClient, AcceptsOnlyThePageThatWasAskedFor) {
    const auto service = std::make_shared<ScriptedBackend>();
    const LegacyBadgeClient client({service, "token"});
    const auto read = [&](const QString& members, int cursor = 50) {
        service->Answer('{' + members + '}');
        return Await(client.Read(7, cursor));
    };
    const auto items = [](const QList<int>& ids, int user = 7) {
        QStringList rows;
        for (const int id : ids)
            rows.append(QString(R"({"id":%1,"UserID":%2,"Img":null})").arg(id).arg(user));
        return R"("targetUserId":7,"items":[)" + rows.join(',') + "],";
    };
    const QString last = R"("hasMore":false)";
    const QString more = R"("hasMore":true,"nextLastAchievementId":8)";
    QList<int> tooMany(LegacyBadgeClient::PageSize + 1);
    std::iota(tooMany.rbegin(), tooMany.rend(), 1);

    EXPECT_EQ(read(items({49, 8}) + more).Value().Next, 8);
    EXPECT_EQ(read(items({2147483647}) + last, -1).Value().Items.size(), 1);
    EXPECT_EQ(read(items({}) + last, 0).Error().Message, "INVALID_BADGE_REQUEST");
    for (const QString& broken :
         QStringList{items({50}) + last, items({8, 9}) + last, items({8, 8}) + last, items({0}) + last,
                     items({8}, 6) + last, items(tooMany) + last, items({}) + more, items({9}) + more,
                     items({8}) + last + R"(,"nextLastAchievementId":8)", items({8}) + last + R"(,"HASMORE":false)",
                     items({8}) + R"("hasMore":0)", R"("targetUserId":6,"items":[],)" + last})
        EXPECT_EQ(read(broken).ToString(), ApiError(ApiErrorKind::Parse, "INVALID_BADGE_RESPONSE").ToString())
            << broken.toStdString();
}

class ProfileCard : public RoomsClient {
public:
    ProfileCard() {
        Local::RoomPlan plan{.record = {.name = "کافه نادری"}};
        plan.record.CreatorUsername = ServerAccount().profile.Username;
        Local::Room& room = OpenRoom(plan, 6);
        LaunchToRoomList();
        driver.Use(room);
        Tap(Button("connectRoom", room));
        Tap("joinRoom");
        Expect("a seat", [] { return Network().isJoined(); });
        driver.Settle();

        Https().SetFault("services/GetProfileAchivementByUsername", Fault::Late(), 1);
        Click(ZVoip::CardOf(2)->element());
        Tap("پروفایل");
        Expect("the question", [this] { return Https().LateAnswerCount() == 1; });
    }

    void TakeLateAnswer() {
        Https().ReleaseLateAnswers();
        bool isOvertaken = false;
        MorvaneService::instance->GetProfileAchivementByID(CachedAccount().ID,
                                                           [&](const auto&) { isOvertaken = true; });
        Expect("the answer to a later call", [&] { return isOvertaken; });
    }
};

TEST_F(ProfileCard, OneThatComesAfterTheRoomWasLeftStaysClosed) {
    Network().LeftRoom();
    TakeLateAnswer();
    EXPECT_FALSE(FindShown("cardName"));
    EXPECT_FALSE(Shows("خطا در دریافت پروفایل"));
}

TEST_F(ProfileCard, TheOneThatWasAskedForLastStays) {
    auto& panel = *UserPropertiesManager::instnce;
    panel.ShowPanelProperties(nullptr, 3);
    panel.ViewProfileUser();
    Expect("the card", [this] { return FindShown("cardName"); });
    const QString name = Network().MemberAt(3)->DisplayName;
    EXPECT_EQ(textOf(FindShown("cardName")), name);
    TakeLateAnswer();
    EXPECT_EQ(textOf(FindShown("cardName")), name);
}

class ListPages : public RoomsClient {
public:
    ListPages() { LaunchToMainPage(); }

    static LoginData& Account() { return *GameState::instance->CashUserData; }
    template <class Row>
    QList<Row*> Rows() const {
        return componentsInChildren<Row>(stage->DesignArea());
    }
};

TEST_F(ListPages, HistoryShowsEachGameOnceAndDropsPagesThatComeTooLate) {
    Tap("profile");
    Tap("history");
    Tap("back");
    auto& history = *Find<PanelGameHistoryBinder>();
    QList<int> askedAfter;
    Callback<bool, PanelGameHistoryBinder::Page> reply;
    history.PageLoader = [&](int, int lastGameId, auto completion) {
        askedAfter.append(lastGameId);
        reply = completion;
    };
    const auto answer = [&](const QList<int>& ids) {
        QList<UserGameHistory> games;
        for (const int id : ids)
            games.append({.Id = id, .Name = QString("game %1").arg(id), .Senario = -4, .WinnerID = 99});
        reply(true, games);
        Frames(2);
    };
    const auto open = [&] {
        Tap("history");
        answer({9, 8, 9});
        history.LoadMoreAchivement();
    };

    open();
    EXPECT_TRUE(Shows("برنده: شهر") && Shows("تفنگدار"));
    history.LoadMoreAchivement();
    reply(false, std::nullopt);
    EXPECT_TRUE(Shows("دریافت ادامهٔ سابقه انجام نشد"));
    history.LoadMoreAchivement();
    answer({8, 7});
    history.LoadMoreAchivement();
    answer({7});
    history.LoadMoreAchivement();
    EXPECT_EQ(askedAfter, QList({-1, 8, 8, 7}));
    EXPECT_EQ(history.Data().size(), 3);

    history.RefreshListView({.Id = 8, .Name = "renamed"}, false);
    history.RefreshListView({.Id = 10, .Name = "newest"}, true);
    Frames(2);
    EXPECT_TRUE(Shows("renamed") && Shows("game 7") && !Shows("game 8"));
    EXPECT_EQ(history.Data().first().Id, 10);

    PassNotice();
    Click("back");
    open();
    Click("back");
    answer({5});
    EXPECT_TRUE(history.Data().isEmpty());
    open();
    Account().Token = "another sign-in";
    answer({5});
    EXPECT_EQ(history.Data().size(), 2);
}

TEST_F(ListPages, EveryPageSaysThatItFailedAndLoadsWhenAskedAgain) {
    const std::tuple<QStringList, const char*, const char*> pages[] = {
        {{"leaderboard", "cups"}, "GetLeaderBord", "podium1"},
        {{"back", "achievements", "جایزه‌ها"}, "getAchivementBaseData", "claim"},
        {{"profile", "badges"}, "GetUserAchievementsById", "ناجی شهر"},
        {{"history"}, "GetUserArchivedGames", "برنده: دراز"},
        {{"history", "کلن‌ها"}, "GetUserClanHistory", "سیمرغ"},
    };
    for (const auto& [way, call, row] : pages) {
        Https().SetFault(QString("services/") + call, Fault::Rubbish());
        for (const QString& button : way)
            Tap(button);
        Reach("تلاش دوباره");
        PassNotice();
        Picture(QString("failed-") + call);
        Https().ClearFaults();
        Click("تلاش دوباره");
        Reach(row);
        Click("back");
    }
}

TEST_F(ListPages, AnEmptyListIsNoFailure) {
    const QString none = R"("W10=")";
    const std::tuple<QStringList, const char*, QString, QString> pages[] = {
        {{"leaderboard", "cups"}, "GetLeaderBord", none, "هنوز چیزی اینجا نیست."},
        {{"back", "rooms"}, "GetServers", none, "فعلاً سروری برای حساب شما باز نیست."},
    };
    for (const auto& [way, call, reply, text] : pages) {
        Https().SetFault(QString("services/") + call, Fault::Status(200, reply));
        for (const QString& button : way)
            Tap(button);
        Reach(text);
        EXPECT_FALSE(Shows("تلاش دوباره")) << call;
        Click("back");
    }
}

TEST_F(ListPages, APastGameOfANewerScenarioIsToldByItsWorks) {
    using NewScenariosClient::ScenarioCatalogState;
    Tap("profile");
    Tap("history");
    PassNotice();
    auto& history = *Find<PanelGameHistoryBinder>();
    const auto works = [](int scenario) {
        return QString(R"({"Version":1,"ScenarioId":%1,"Works":[]})").arg(scenario);
    };
    const std::tuple<UserGameHistory, const char*, const char*> games[] = {
        {{.Senario = 8, .WinnerID = 2}, "ماسون", "برنده: جک"},
        {{.Senario = 8, .WinnerID = 2, .Works = works(8)}, "هانیبال", "برنده: مستقل"},
        {{.Senario = 12, .WinnerID = 1, .Works = works(12)}, "سناریو شماره 12", "برنده: دراز"},
        {{.Senario = 12, .WinnerID = -1, .Works = works(12)}, "سناریو شماره 12", "بدون برنده"},
    };
    history.drawConversation({std::get<0>(games[1])});
    Frames(2);
    EXPECT_TRUE(Shows("سناریو شماره 8"));
    ScenarioCatalogState::Combined().Apply({.Accepted = true,
                                            .Features = {"ordered-state", "generic-ability", "dynamic-panel"},
                                            .Scenarios = {{.ScenarioId = 8, .DisplayName = "هانیبال"}}});
    for (const auto& [game, scenario, winner] : games) {
        history.drawConversation({game});
        Frames(2);
        EXPECT_TRUE(Shows(scenario) && Shows(winner)) << scenario;
    }
    ScenarioCatalogState::Combined().Reset();
}

TEST_F(ListPages, AnEntryWithoutContentMakesNoRow) {
    Https().SetFault("services/GetUserArchivedGames", Fault::Status(200, R"([null,{"Id":9,"Name":"a game"},null])"));
    Tap("profile");
    Tap("history");
    Reach("a game");
    EXPECT_EQ(Find<PanelGameHistoryBinder>()->Data().size(), 1);
    Find<PanelGameHistoryBinder>()->LoadMoreAchivement();
    Expect("the next page", [&] { return Https().Requests("services/GetUserArchivedGames").size() == 2; });
    EXPECT_THAT(Https().Requests("services/GetUserArchivedGames").last().target.toStdString(),
                testing::HasSubstr("lastGameId=9"));
}

TEST_F(ListPages, BadgesThatComeAfterThePageWasLeftChangeNothing) {
    Tap("profile");
    Https().SetFault("services/GetUserAchievementsById", Fault::Late());
    Tap("badges");
    auto& badges = *componentInParents<PanelAchivementBinder>(FindShown("pagedList"));
    Click("back");
    Https().ClearFaults();
    Https().ReleaseLateAnswers();
    Tap("history");
    Reach("برنده: دراز");
    EXPECT_TRUE(badges.Data().isEmpty());
    EXPECT_FALSE(Shows("دریافت نشان‌ها انجام نشد"));
}

TEST_F(ListPages, ABadgeOfAnUnknownNumberHasItsTitleAndNoPicture) {
    Tap("profile");
    Tap("badges");
    componentInParents<PanelAchivementBinder>(FindShown("pagedList"))
        ->Draw({{2, 1, "unknown", "99"}, {1, 1, "no number", "x"}}, 0);
    const auto hasPicture = [&](const QString& title) {
        return valueOf(componentInParents<UserAchivementUIElement>(Reach(title))->deliveredBadge, "hasImage").toBool();
    };
    Expect("the first picture", [&] { return hasPicture("no number") && Logged("achievement-badge/99"); });
    EXPECT_FALSE(hasPicture("unknown"));
}

TEST_F(ListPages, RewardsFollowTheAccountsOwnProgress) {
    AchivementModelBaseData reply{{{1, "beyond", 5, 30, true},
                                   {2, "no entry", 4, 10, true, 4},
                                   {3, "no goal", 0, 10, true},
                                   {4, "taken", 1, 10, true},
                                   {5, "switched off", 1, 10, false}},
                                  Account()};
    reply.loginData.Token = "not the signed-in token";
    reply.loginData.AchivementModelStr =
        R"([{"ID":1,"Curent":7},{"id":4,"curent":1,"isUsed":true},{"id":9,"curent":3}])";
    const QString token = Account().Token;
    Https().SetFault("services/getAchivementBaseData", Fault::Answer(Response::FromJson(ToJson(reply))));
    Tap("achievements");
    Tap("جایزه‌ها");
    Reach("beyond");
    EXPECT_EQ(Account().Token, token);

    using State = std::tuple<QString, double, bool, bool>;
    QList<State> shown;
    for (const AchivementUI* row : Rows<AchivementUI>())
        shown.append({textOf(row->txtCounts), numberOf(row->slider), isShown(row->btnGetAward), isShown(row->imgUsed)});
    EXPECT_EQ(
        shown,
        QList<State>(
            {{"5/5", 1, true, false}, {"0/4", 0, false, false}, {"0/0", 1, true, false}, {"1/1", 1, false, true}}));

    const int gems = Account().Gem;
    Https().SetFault("services/UpdateAchivementNew", Fault::Status(200, "false"));
    Click(Rows<AchivementUI>().first()->btnGetAward);
    ExpectText("دستاورد را قبلا فعال کردید");
    EXPECT_EQ(Account().Gem, gems);
    EXPECT_TRUE(isShown(Rows<AchivementUI>().first()->btnGetAward));

    AchivementManager& manager = *AchivementManager::instance;
    Account().AchivementModelStr = R"([{"id":1,"curent":2},{"id":)";
    manager.UpdateAchivementManager();
    EXPECT_TRUE(Logged("[Achievements]"));
    EXPECT_EQ(manager.Find(1)->curent, 7);
    Account().AchivementModelStr.clear();
    manager.UpdateAchivementManager();
    EXPECT_EQ(manager.Find(1)->curent, 0);
    EXPECT_FALSE(manager.Find(4)->isUsed);
}

TEST_F(ListPages, WithoutANetworkTheRewardsSaySo) {
    phone->internetReachable = false;
    Tap("achievements");
    Tap("جایزه‌ها");
    ExpectText("خطا در دسترسی به اینترنت!");
    EXPECT_TRUE(Rows<AchivementUI>().isEmpty());
}

TEST_F(ListPages, TheLeaderboardListsOnlyThoseBelowThePodium) {
    const auto open = [&](const QList<int>& ranks) {
        QList<LeaderBoardModel> records;
        for (const int rank : ranks)
            records.append({.DisplayName = QString("<size=64>rank %1").arg(rank), .Rank = rank});
        Https().SetFault("services/GetLeaderBord",
                         Fault::Status(200, '"' + QString(WriteRecord(records).toUtf8().toBase64()) + '"'));
        Tap("cups");
        Reach("podium1");
    };
    Tap("leaderboard");
    open({1, 2, 7});
    EXPECT_FALSE(FindShown("leaderboardList") || Shows("rank 7"));
    Click("podium1");
    Reach("podium1");
    EXPECT_FALSE(FindShown("cardName") || Shows("خطا در دریافت پروفایل"));
    Click("back");

    open({1, 2, 3, 4, 5, 0});
    QList<std::pair<QString, bool>> ranks;
    for (const LeaderboardItem* row : Rows<LeaderboardItem>())
        ranks.append({textOf(row->txtRank), isShown(row->img4)});
    EXPECT_EQ(ranks, decltype(ranks)({{"", true}, {"5", false}, {"", true}}));
    // No name is so large that it pushes the wins out.
    const LeaderboardItem& row = *Rows<LeaderboardItem>().first();
    EXPECT_TRUE(boundsOf(row.element()).contains(boundsOf(row.txtWin)));
}

} // namespace
} // namespace Dravelin
