#include "results/report/GameResultsPanel.h"
#include "shell/pages/Page.h"
#include "tests/protocol/ResultSamples.h"
#include "tests/support/walk/ClientWalk.h"

namespace Dravelin::Results {
namespace {

using Local::Fault;
using Local::Request;
using Local::Response;

constexpr auto Scores = "games/3f2504e0-4f89-41d3-9a0c-0305e82c3301/scoreboard";
constexpr auto OwnResult = "games/3f2504e0-4f89-41d3-9a0c-0305e82c3301/my-result";

/// A backend with one game and a history of three pages, of which the signed-in player has won the first game.
class GameResultsTest : public ClientWalk {
public:
    GameResultsTest() {
        board.Players[0].UserId = ServerAccount().profile.ID;
        board.Players[0].Name = ServerAccount().profile.DisplayName;
        mine = SampleResult(board.Players[0].UserId, board);
        const auto serve = [&](const char* path, auto answer) {
            Https().Route("GET", path, [answer](const Request& request) {
                return Response::FromJson({{"code", "Ok"}, {"data", ToJson(answer(request))}});
            });
        };
        serve("games/{id}/scoreboard", [this](const Request& request) { return About(request, board); });
        serve("games/{id}/my-result", [this](const Request& request) { return About(request, mine); });
        serve("games/mine", [](const Request& request) {
            const int last = request.Number("lastId").value();
            return SampleHistory(last == 30 ? 4 : 32, last == -1 ? 93 : last - 1, last != 30);
        });
        LaunchToMainPage();
        for (Page* page : componentsInChildren<Page>(stage->DesignArea()))
            if (page->source == "Results/report/GameResultsPage")
                page->Make();
    }

    template <class Report>
    static Report About(const Request& request, Report report) {
        report.Game.Id = QUuid::fromString(request.Value("id"));
        return report;
    }
    static GameResultsPanel& Panel() { return *GameResultsPanel::instance; }
    static ResultsContext Account() { return ResultsContext::ReadCurrent().value(); }
    void OpenGame() {
        Panel().OpenGame(Account(), SampleGameId, {}, {}, [this](QUuid game) { closed += game; });
        Settle();
    }
    void Settle() {
        Expect("the answers", [] { return !Panel().busy; });
    }
    qsizetype Asked(const char* path) { return Https().Requests(path).size(); }

    Scoreboard board = SampleBoard(11);
    PersonalResult mine;
    QList<QUuid> closed;
};

TEST_F(GameResultsTest, AGameShowsItsScoresAndThePlayersOwn) {
    board.Players[1].Name = "<b>" + QString("نام Long ").repeated(12) + "</b>";
    board.Players[1].Award =
        ScoreAward{.Title = "جایزهٔ " + QString("ویژه ").repeated(20), .Diamonds = 9'000'000'000'000'000'000};
    board.Players[2].Award = ScoreAward{};
    board.Players[3].Award = ScoreAward{.Title = "Gold cup", .Diamonds = 5};
    OpenGame();
    Look("results-board");
    EXPECT_TRUE(Shows("بازپرس · بازی دوستانه"));
    EXPECT_TRUE(Shows("نام Long") && !Shows("<b>"));

    Tap("resultsTab1");
    Reach("امتیاز کل شما: 50 · جزئیات خصوصی");
    Look("results-score");
    mine.Player->Statistics["likesGiven"] = std::numeric_limits<qint64>::max();
    Tap("refreshResults");
    Settle();
    Tap("resultsTab2");
    Reach("59:00");
    Look("results-statistics");

    QUuid rated;
    Panel().RequestRating = [&](QUuid game) { rated = game; };
    Tap("rateGame");
    EXPECT_EQ(rated, SampleGameId);
}

TEST_F(GameResultsTest, OnlyAPlayerIsAskedForAVoteWhenTheWindowCloses) {
    OpenGame();
    Key(Qt::Key_Back);
    EXPECT_EQ(closed, QList{SampleGameId});
    EXPECT_FALSE(Panel().IsOpen());

    // Neither when the room has gone on, nor when others played.
    bool isLive = true;
    Panel().OpenGame(Account(), SampleGameId, board, [&] { return isLive; }, [this](QUuid game) { closed += game; });
    isLive = false;
    Frames();
    EXPECT_FALSE(Panel().IsOpen());
    board = SampleBoard(4);
    OpenGame();
    Panel().Close();
    EXPECT_EQ(closed.size(), 1);
}

TEST_F(GameResultsTest, AModeratorSeesHowLongHeWasThere) {
    mine = SampleModerator(ServerAccount().profile.ID);
    mine.Game.ReportId = board.Game.ReportId;
    OpenGame();
    for (const char* tab : {"resultsTab1", "resultsTab2"}) {
        Tap(tab);
        Reach("12:34");
    }
    EXPECT_FALSE(FindShown("rateGame"));
}

TEST_F(GameResultsTest, WhatFailsSaysWhyAndCanBeTriedAgain) {
    const std::pair<Fault, const char*> failures[] = {
        {Fault::Status(404), "گزارش این بازی هنوز آماده نیست؛ کمی بعد دوباره بررسی کنید."},
        {Fault::Status(403), "این عملیات برای حساب شما مجاز نیست."},
        {Fault::Rubbish(), "پاسخ سرویس قابل نمایش نیست؛ دوباره تلاش کنید."},
        {Fault::Status(500), "دریافت اطلاعات انجام نشد؛ اتصال را بررسی و دوباره تلاش کنید."}};
    for (const auto& [fault, notice] : failures) {
        Https().SetFault(Scores, fault);
        OpenGame();
        Reach(notice);
        Tap("resultsTab1");
        Reach(notice);
        Https().ClearFaults();
    }
    Look("results-failed");
    Tap("تلاش دوباره");
    Settle();
    Tap("resultsTab0");
    EXPECT_EQ(Panel().Rows()->rowCount(), 11);

    // The scores stay when the player's own result is not theirs, or not for him.
    mine.Player->Score++;
    mine.Player->Lines[1].Subtotal++;
    OpenGame();
    Reach("نمایش اطلاعات انجام نشد؛ دوباره تلاش کنید.");
    Https().SetFault(OwnResult, Fault::Status(403));
    OpenGame();
    EXPECT_EQ(Panel().Rows()->rowCount(), 11);
    EXPECT_FALSE(Reach("resultsTab1")->isEnabled());
}

TEST_F(GameResultsTest, TheHistoryIsReadPageByPage) {
    const auto rows = [] { return Panel().Rows()->rowCount(); };
    Panel().OpenHistory(Account());
    Settle();
    Look("results-history");
    for (const int count : {32, 32, 4}) {
        EXPECT_EQ(rows(), count);
        if (FindShown("olderResults"))
            Tap("olderResults");
        Settle();
    }
    EXPECT_FALSE(FindShown("olderResults"));
    Tap("refreshResults");
    Settle();
    EXPECT_EQ(rows(), 32);

    // The way back from a game leads to the page that it was chosen from.
    Tap("olderResults");
    Settle();
    Tap("result61");
    Settle();
    EXPECT_EQ(rows(), 11);
    Tap("back");
    Reach("result61");
    Tap("result61");
    Settle();
    Tap("resultsHistory");
    Reach("result93");
    Tap("back");
    EXPECT_FALSE(Panel().IsOpen());
}

TEST_F(GameResultsTest, APublicGameFollowsItsPrizesUntilTheyAreSettled) {
    board.Game.Kind = mine.Game.Kind = "public";
    board.Game.PublicState = mine.Game.PublicState = "Judging";
    OpenGame();
    Reach("وضعیت جوایز: در حال داوری");
    Https().KeepRequests();
    Advance(4.5);
    EXPECT_EQ(Asked(Scores), 0);
    // A failed refresh changes nothing.
    Https().SetFault(OwnResult, Fault::Status(500), 1);
    Expect("a refresh", [&] { return Asked(OwnResult) == 1; });
    EXPECT_EQ(Panel().Rows()->rowCount(), 11);
    board.Game.PublicState = mine.Game.PublicState = "Settled";
    Reach("وضعیت جوایز: نهایی شده");
    const qsizetype asked = Asked(Scores);
    Advance(20);
    EXPECT_EQ(Asked(Scores), asked);
}

TEST_F(GameResultsTest, ALateAnswerForAnotherGameChangesNothing) {
    Https().SetFault(Scores, Fault::Late(), 1);
    Panel().OpenGame(Account(), SampleGameId);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    board = SampleBoard(4);
    Panel().OpenGame(Account(), QUuid::createUuid());
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(Panel().Rows()->rowCount(), 4);

    Page::Tell(Page::SignOut);
    EXPECT_FALSE(GameResultsPanel::instance);
}

} // namespace
} // namespace Dravelin::Results
