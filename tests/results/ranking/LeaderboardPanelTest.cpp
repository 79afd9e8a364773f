#include "results/ranking/LeaderboardPanel.h"
#include "app/startup/GameManager.h"
#include "localserver/ranking/RankingService.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Ranking {
namespace {

using Local::Fault;

constexpr auto Players = "competitive/alltime/more";
constexpr auto Public = "public-competitions/leaderboards";

class LeaderboardPanelTest : public RoomsClient {
public:
    LeaderboardPanelTest() {
        LaunchToMainPage();
        Tap("leaderboard");
        Settle();
    }

    LeaderboardPanel& Page() { return *Find<LeaderboardPanel>(); }
    void Settle() {
        Expect("the board", [&] { return !Page().Pages()->IsLoading(); });
        Frames(2);
    }
    void Choose(BoardKind kind) {
        Page().Switch(int(kind));
        Settle();
    }
    void More() {
        Page().Pages()->LoadMore();
        Settle();
    }
};

TEST_F(LeaderboardPanelTest, AFurtherPageDoesNotMoveWhatIsRead) {
    Choose(BoardKind::Players);
    QQuickItem* list = Reach("rankingList");
    setValue(list, "contentY", valueOf(list, "contentY").toReal() + 900);
    Frames(2);
    const QRectF before = boundsOf(Reach("rank12"));
    More();
    EXPECT_EQ(Page().count, 40);
    EXPECT_EQ(boundsOf(FindShown("rank12")), before);
    EXPECT_EQ(Page().kind, int(BoardKind::Players));
}

TEST_F(LeaderboardPanelTest, WhatCannotBeReadKeepsTheRowsAndIsAskedForAgain) {
    Choose(BoardKind::Players);
    Https().SetFault(Players, Fault::Rubbish());
    More();
    EXPECT_EQ(Page().count, 20);
    EXPECT_EQ(
        Page().Pages()->Status(),
        "اطلاعات رتبه‌بندی تغییر کرده یا قابل نمایش نیست؛ بروزرسانی کنید.");
    Look("ranking-failed-page");
    Https().ClearFaults();
    Tap("retryRanks");
    Settle();
    EXPECT_EQ(Page().count, 40);

    Https().SetFault(Players, Fault::Status(403));
    Page().Reload();
    Settle();
    EXPECT_TRUE(Shows("دسترسی به این رتبه‌بندی مجاز نیست."));
    Look("ranking-failed");
    Https().ClearFaults();
    Tap("تلاش دوباره");
    Reach("rank4");
}

TEST_F(LeaderboardPanelTest, ABoardThatIsPublishedAnewBeginsAgain) {
    Choose(BoardKind::Public);
    More();
    EXPECT_EQ(Page().count, 40);
    servers->Get<Local::RankingService>().PublishBoards();
    More();
    EXPECT_EQ(Page().count, 20);
    EXPECT_FALSE(Page().Pages()->CanRetry());

    Https().SetFault(Public,
                     Fault::Answer(Local::Response::FromJson({{"success", false}, {"code", "SnapshotExpired"}})));
    Page().Reload();
    Settle();
    EXPECT_TRUE(Page().Pages()->CanRetry());
    EXPECT_TRUE(Shows(
        "در حال حاضر لیدربرد منتشرشده‌ای برای نمایش در دسترس نیست."));
}

TEST_F(LeaderboardPanelTest, ALateAnswerChangesNothing) {
    Https().SetFault(Players, Fault::Late(), 1);
    Page().Switch(int(BoardKind::Players));
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Page().Switch(int(BoardKind::Public));
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(Page().nameTitle, "کاربر / کلن");
    const QVariantList podium = Page().podium;
    Advance(1);
    EXPECT_EQ(Page().podium, podium);
    EXPECT_EQ(Page().count, 20);

    // The page that is opened next finds nothing of the last one.
    Https().SetFault(Players, Fault::Late(), 1);
    Page().Switch(int(BoardKind::Players));
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Click("back");
    EXPECT_EQ(Page().count, 0);
    Https().ReleaseLateAnswers();
    Tap("leaderboard");
    Settle();
    EXPECT_EQ(Page().kind, int(BoardKind::Hosts));
    EXPECT_EQ(Page().gamesTitle, "دفعات گردانندگی");
}

TEST_F(LeaderboardPanelTest, APressOpensNobodyElsesProfile) {
    for (const char* place : {"place1", "rank4"}) {
        Choose(BoardKind::Players);
        Press(centreOf(Reach(place)));
        Choose(BoardKind::Hosts);
        Release();
        Advance(1);
        EXPECT_FALSE(FindShown("cardName")) << place;
    }
    Https().SetFault("services/GetProfileAchivementByID", Fault::Late(), 1);
    Click("rank4");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Choose(BoardKind::Players);
    Https().ReleaseLateAnswers();
    PassNotice();
    EXPECT_FALSE(FindShown("cardName"));
    Click("rank4");
    Reach("cardName");
}

TEST_F(LeaderboardPanelTest, WithoutARunningCompetitionTheArchiveIsLeft) {
    Https().SetFault("competitive/leaderboards", Fault::Status(200, R"({"items":[]})"));
    Choose(BoardKind::Official);
    EXPECT_TRUE(Shows("در حال حاضر رقابت رسمی فعالی برای نمایش وجود ندارد."));
    Https().SetFault("competitive/finished", Fault::Dropped(), 1);
    Click("selectBoard");
    Click("پایان‌یافته");
    Reach("دریافت رتبه‌بندی انجام نشد؛ دوباره تلاش کنید.");
    Click("moreChoices");
    Tap("جام هفتهٔ 27");
    Reach("rank4");
    EXPECT_TRUE(Page().Pages()->Status().startsWith("جام هفتهٔ 27 · مجموع رویداد"));
}

TEST_F(LeaderboardPanelTest, AnArchiveThatIsLeftWhileItGoesOnIsNotSaidToComeStill) {
    constexpr auto loading = "در حال دریافت آرشیو…";
    Choose(BoardKind::Official);
    Click("selectBoard");
    Click("پایان‌یافته");
    Reach("جام هفتهٔ 27");
    Https().SetFault("competitive/finished", Fault::Late(), 1);
    Click("moreChoices");
    EXPECT_TRUE(Shows(loading));
    Click("closeChoices");
    Click("selectBoard");
    Click("پایان‌یافته");
    Reach("جام هفتهٔ 27");
    EXPECT_FALSE(Shows(loading));
}

} // namespace
} // namespace Dravelin::Ranking
