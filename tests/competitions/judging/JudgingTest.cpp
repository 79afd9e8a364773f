#include "competitions/awards/CompetitionResultPanel.h"
#include "competitions/judging/JudgePanel.h"
#include "localserver/ranking/RankingService.h"
#include "results/report/GameResultsPanel.h"
#include "results/votes/GameResultsBridge.h"
#include "settings/GameState.h"
#include "tests/competitions/judging/JudgingClient.h"

namespace Dravelin::Competitions {
namespace {

using Local::Fault;

class JudgingTest : public JudgingClient {
public:
    void ExpectSaved(const char* ratings) {
        Expect(ratings, [&] { return sheet.ratings == Json::parse(ratings); });
    }
};

TEST_F(JudgingTest, AJudgeRatesWithTheSliderAndEndsTheSheet) {
    board.Players[1].Name = "<b>" + QString("نام Long ").repeated(12) + "</b>";
    ReachSheet();
    Look("judging");
    EXPECT_TRUE(Shows(
        "امتیازها فقط ترتیب جوایزِ افراد هم‌امتیاز را مشخص می‌کنند."));

    // From the right, where the lowest value is, to the left.
    const QRectF track = boundsOf(FindShown("rate2"));
    const qreal y = track.center().y();
    Click(QPointF(track.right() - 20, y));
    ExpectSaved(R"([{"userId":2,"value":1}])");
    Drag({track.right() - 20, y}, {track.left() + 10, y});
    ExpectSaved(R"([{"userId":2,"value":10}])");
    Click("rate3");
    Expect("a second rating", [&] { return sheet.ratings.size() == 2; });
    Look("judging-rated");
    Click("clearRating3");
    ExpectSaved(R"([{"userId":2,"value":10}])");

    Click("finalizeJudging");
    ExpectText("برگهٔ شما نهایی شده است.");
    EXPECT_TRUE(sheet.isFinal);
    EXPECT_FALSE(FindShown("finalizeJudging")->isEnabled() || FindShown("rate2")->isEnabled());
    Look("judging-final");
    Key(Qt::Key_Back);
    EXPECT_FALSE(Bridge().HasJudging(sheet.game));
}

TEST_F(JudgingTest, ADragThatScrollsTheSheetRatesNobody) {
    BeginRound(SampleTies(14));
    ReachSheet();
    const QQuickItem* rows = FindShown("judgeRows");
    const QPointF slider = centreOf(FindShown("rate5"));
    Drag(slider, slider - QPointF(60, 600));
    EXPECT_GT(valueOf(rows, "contentY").toReal(), 300);
    Click("finalizeJudging");
    Expect("the sheet", [&] { return sheet.isFinal; });
    EXPECT_TRUE(sheet.ratings.empty()) << sheet.ratings;
}

TEST_F(JudgingTest, OnlyConfirmedCandidatesCanBeRated) {
    ++board.Players[1].Score;
    Bridge().DiscoverJudging();
    Reach("finalizeJudging");
    ExpectText(
        "برای داوری، نام بازیکنان باید دریافت شود؛ اگر نمایش داده نشد تازه‌سازی کنید.");
    PassNotice();
    EXPECT_FALSE(FindShown("finalizeJudging")->isEnabled() || FindShown("rate2")->isEnabled());
    Look("judging-nameless");
    --board.Players[1].Score;
    Expect("the candidates' names", [&] { return FindShown("finalizeJudging")->isEnabled(); });
}

TEST_F(JudgingTest, ASheetThatIsOpenBeforeTheRoundGetsItsCandidates) {
    const auto isReady = [&] { return FindShown("finalizeJudging")->isEnabled(); };
    const QMap<int, int> ties = SampleTies(4);
    for (const bool areNamedBefore : {true, false}) {
        sheet = {.round = {}, .state = "AwaitingJudging", .tied = areNamedBefore ? ties : QMap<int, int>()};
        Https().SetFault("games/", Fault::Status(404));
        OpenAwards();
        Tap("openJudging");
        Reach("finalizeJudging");
        Advance(1);
        Https().ClearFaults();
        sheet = {.tied = sheet.tied};
        Expect("the round", [] { return JudgePanel::instance->canRate; });
        if (!areNamedBefore) {
            Advance(1);
            EXPECT_FALSE(isReady()) << "an empty sheet would give the vote away";
            sheet.tied = ties;
        }
        Expect("the candidates' names", isReady);
        EXPECT_EQ(JudgePanel::instance->Rows()->rowCount(), 4);
        Key(Qt::Key_Back);
    }
}

TEST_F(JudgingTest, TheMinuteEndsOnScreen) {
    ReachSheet();
    Advance(61, 0.1);
    ExpectText("زمان باقی‌مانده: 0 ثانیه");
    EXPECT_FALSE(FindShown("finalizeJudging")->isEnabled());
    Look("judging-over");
}

TEST_F(JudgingTest, PrizesAreFollowedUntilTheyArePaid) {
    const auto award = [](int rank, int user, const char* state) -> Json {
        return {{"rank", rank},        {"recipientUserId", user}, {"diamonds", 500 / rank},
                {"grantState", state}, {"awardId", rank},         {"imageCode", rank == 1 ? Json(1) : Json()}};
    };
    awards = {award(1, 1, "Granted"), award(2, 3, "Pending"), award(3, 99, "Pending")};
    awards[1]["title"] = QString("Gold cup ").repeated(12);
    OpenAwards();
    ExpectText("داوری در حال انجام است؛ امتیاز بازی تغییر نمی‌کند.");
    EXPECT_TRUE(Shows("دریافت‌کنندهٔ جایزه") && Shows("کارت دستاورد"));
    Look("awards");

    Https().SetFault("public-competitions/", Fault::Status(500), 1);
    ExpectText(
        "دریافت وضعیت جوایز انجام نشد؛ در انتظار نهایی‌سازی می‌ماند.");
    EXPECT_EQ(CompetitionResultPanel::instance->Rows()->rowCount(), 3);
    sheet.state = "Settled";
    awards = {award(1, 1, "Granted"), award(2, 3, "Granted")};
    servers->Accounts().Ready().profile.Gem = 4321;
    ExpectText("جوایز نهایی شده‌اند.");
    Look("awards-settled");
    Expect("the new balance", [] { return GameState::instance->CashUserData->Gem == 4321; });
    Https().KeepRequests();
    Advance(10, 0.1);
    PassNotice();
    EXPECT_TRUE(Https().Requests("public-competitions/").isEmpty());
}

TEST_F(JudgingTest, AnOfficialGameLeadsToItsEvent) {
    sheet.state = "Settled";
    board.Game.Kind = "official";
    board.Game.OfficialCompetitionId = Local::RankingService::OpenEvent;
    Results::GameResultsBridge::instance->OpenHistory();
    Results::GameResultsPanel::instance->OpenGame(Account(), board.Game.Id);
    Reach("وضعیت رقابت رسمی");
    Click("وضعیت رقابت رسمی");
    ExpectText("رقابت رسمی 42");
    ExpectText(
        "وضعیت دقیق این بازی از سرور برگزارکننده دریافت نشد؛ رتبه‌بندی رویداد جدا نمایش داده می‌شود.");
    Look("official-from-results");
    Key(Qt::Key_Back);
    Reach("وضعیت رقابت رسمی");
}

TEST_F(JudgingTest, AGameMayHaveNoPrizes) {
    sheet.state = "Settled";
    Https().SetFault("public-competitions/", Fault::Dropped());
    OpenAwards();
    Reach("تلاش دوباره");
    Look("awards-failed");
    Https().ClearFaults();
    Click("تلاش دوباره");
    ExpectText(
        "نتیجه نهایی شد؛ جایزه‌گیرنده‌ای برای این بازی ثبت نشده است.");
    Look("awards-none");
}

TEST_F(JudgingTest, TheAwardsLeadToTheSheet) {
    OpenAwards();
    Reach("openJudging");
    const QString id = SampleCompetition.toString(QUuid::WithoutBraces);
    Https().SetFault("public-competitions/" + id + "/judging", Fault::Status(503), 1);
    Click("openJudging");
    ExpectText("دریافت برگهٔ داوری انجام نشد؛ دوباره تلاش کنید.");
    PassNotice();
    Tap("openJudging");
    Reach("finalizeJudging");
    Key(Qt::Key_Back);
    awardedGame = board.Game.Id = QUuid::createUuid();
    OpenAwards();
    Tap("openJudging");
    ExpectText("داوری این بازی برای حساب شما در دسترس نیست.");
    // A player judges nobody.
    board.Players[0].UserId = Account().UserId;
    Click("refreshAwards");
    Expect("the button to go", [&] { return !FindShown("openJudging"); });
}

} // namespace
} // namespace Dravelin::Competitions
