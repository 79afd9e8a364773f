#include "game/board/GameSession.h"
#include "localserver/results/ResultsService.h"
#include "localserver/rooms/Room.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/management/RoomManagement.h"
#include "results/report/JudgingNeighbour.h"
#include "results/votes/GameResultsBridge.h"
#include "shell/UIManager.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Results {
namespace {

using Local::Fault;

/// The player in a game that ends when the test says so.
class VotesTest : public RoomsClient {
public:
    void Play(bool isManaged = true) {
        LaunchToMainPage();
        driver.SitDown();
        driver.StartGame();
        if (!isManaged) {
            const RoomManagement::RoomManagementState state{.Sequence = 1'000'000,
                                                            .RoomId = driver.Room().Record().roomIdentity,
                                                            .Username = ServerAccount().profile.Username};
            driver.Push(Message::Create(MessageType::RoomManagementState, NewScenariosClient::InteractionCodec::Encode(
                                                                              state, RoomManagement::MaximumStateBytes))
                            .mid(QString("~*!%").size()));
        }
    }
    void Finish(bool hasReport = true) {
        if (hasReport)
            emit driver.Room().decided(0, {});
        driver.PushCommands({"win`0", "wks`{}", "awd`[]"});
        driver.Room().FinishGame();
        driver.Settle();
        ASSERT_TRUE(isShown(UIManager::instance->panelResault));
    }
    qsizetype BoardRequests() {
        return std::ranges::count_if(Https().Requests("games/"),
                                     [](const Local::Request& request) { return request.path.endsWith("scoreboard"); });
    }
    QList<QByteArray> Ballots() {
        QList<QByteArray> ballots;
        for (const Local::Request& request : Https().Requests("game-ratings/")) {
            if (request.method == "POST")
                ballots.append(request.body);
        }
        return ballots;
    }
    /// The judging begins with that request for the scoreboard, of which the third is answered, or before any.
    void ExpectSheetFirst(qsizetype request) {
        struct Competitions : JudgingNeighbour {
            std::optional<LocalResult> TryLocal(const ResultsContext&, QUuid) const override { return local; }
            bool HasJudging(QUuid) const override { return !local && hasBegun(); }

            std::function<bool()> hasBegun;
            std::optional<LocalResult> local;
        };
        Play();
        const auto competitions = std::make_shared<Competitions>();
        competitions->hasBegun = [=, this] { return BoardRequests() >= request; };
        const auto before = std::exchange(JudgingNeighbour::Current, competitions);
        const auto restore = qScopeGuard([&] { JudgingNeighbour::Current = before; });
        Finish();
        Expect("the last request", [&] { return BoardRequests() == request; });
        Advance(5, 0.25);
        driver.Settle();
        EXPECT_EQ(BoardRequests(), request);
        EXPECT_FALSE(FindShown("rateGame"));
        const QUuid game = driver.Room().Record().roomIdentity;
        competitions->local = LocalResult{
            .Board{.Game{.Id = game, .LocalOnly = true}, .Players{{.UserId = 1, .Name = "نفر اول", .Rank = 1}}}};
        GameResultsBridge::instance->NotifyLocalResult(game);
        Reach("نفر اول");
    }
    /// Closes the scoreboard that has opened by itself.
    void ReachVote() {
        Play();
        Finish();
        Reach("rateGame");
        Click("back");
        Reach("rating4");
        Expect("the vote's state", [&] { return FindShown("rating4")->isEnabled(); });
    }
};

TEST_F(VotesTest, TheScoreboardOpensByItselfOnceAndTheVoteAfterIt) {
    ReachVote();
    EXPECT_EQ(BoardRequests(), 3) << "at 0, 1 and 3 seconds";
    EXPECT_TRUE(Shows("زمان باقی‌مانده: 1"));
    Look("results-vote");
    int changes = 0;
    QObject::connect(Find<GameRatingPanel>(), &Component::published, [&] { ++changes; });
    Advance(5);
    EXPECT_EQ(changes, 5) << "it is drawn anew once a second";
    Click("rating4");
    Click("submitRating");
    ExpectText("رأی رضایت شما ثبت شد. ممنون!");
    EXPECT_TRUE(Shows("ثبت نهایی شده"));
    EXPECT_FALSE(FindShown("rating2")->isEnabled());
    Look("results-voted");
    Key(Qt::Key_Back);

    Tap("gameScores");
    Reach("rateGame");
    Click("back");
    Advance(1);
    EXPECT_FALSE(FindShown("rating4")) << "it is offered only after what opened by itself";
}

TEST_F(VotesTest, AGameThatIsRatedAlreadyIsNotOfferedForItAgain) {
    Play();
    Finish();
    Reach("rateGame");
    const QUuid game = driver.Room().Record().roomIdentity;
    // On another device.
    servers->Get<Local::ResultsService>().ReportOf(game)->votes.append(
        {.userId = ServerAccount().profile.ID, .requestId = QUuid::createUuid(), .value = 3});
    Click("rateGame");
    ExpectText("رأی رضایت شما ثبت شده است.");
    Click("skipRating");
    Click("back");
    Advance(1);
    EXPECT_FALSE(FindShown("rating4"));
    EXPECT_FALSE(FindShown("rateGame"));
}

TEST_F(VotesTest, AVoteWhoseAnswerIsLostIsOnlySentAgainAsItWas) {
    ReachVote();
    Https().SetFault("game-ratings/", Fault::Dropped(), 1);
    Click("rating2");
    Click("submitRating");
    ExpectText("فقط همان انتخاب قبلی دوباره ارسال می‌شود");
    EXPECT_FALSE(FindShown("rating5")->isEnabled());
    Click("skipRating");
    GameResultsBridge::instance->OpenRating(driver.Room().Record().roomIdentity);
    Reach("تلاش مجدد همان رأی");
    Expect("the vote's state", [&] { return FindShown("submitRating")->isEnabled(); });
    Https().SetFault("game-ratings/", Fault::Lost(), 1);
    Click("submitRating");
    ExpectText("رأی رضایت شما ثبت شده است.");
    const QList<QByteArray> ballots = Ballots();
    ASSERT_EQ(ballots.size(), 2);
    EXPECT_EQ(ballots[0], ballots[1]);
    EXPECT_TRUE(ballots[0].contains("\"value\":2"));
}

TEST_F(VotesTest, AVoteIsClosedByItsTimeAndNotByALostAnswer) {
    ReachVote();
    Https().SetFault("game-ratings/", Fault::Rubbish(), 1);
    Click("refreshRating");
    ExpectText("پاسخ سرویس قابل نمایش نیست");
    Frames();
    EXPECT_TRUE(Shows("زمان باقی‌مانده: 1"));
    Time::Skip(3600);
    Click("refreshRating");
    ExpectText("مهلت ثبت رضایت تمام شده است.");
    EXPECT_FALSE(FindShown("rating4")->isEnabled());
}

TEST_F(VotesTest, TheScoreboardAndTheVoteOutliveTheLinkToTheRoom) {
    Play();
    Finish();
    driver.Cut();
    Reach("rateGame");
    Click("back");
    Reach("rating4");
    Click("skipRating");
    Tap("gameScores");
    Reach("rateGame");
    Advance(30, 0.25);
    EXPECT_TRUE(FindShown("rateGame"));
}

TEST_F(VotesTest, AGameWhoseLinkIsLostAsItEndsHasItsScoreboardToo) {
    Play();
    emit driver.Room().decided(0, {});
    driver.Cut();
    // As a newer game does whose end still played.
    GameSession::instance->ShowResault();
    Reach("rateGame");
}

TEST_F(VotesTest, AMissingReportIsAskedForSixTimesAndOnlyOnTheResultsPage) {
    Play();
    Finish(false);
    const double begun = Time::Real();
    Expect("the last request", [&] { return BoardRequests() == 6; });
    EXPECT_NEAR(Time::Real() - begun, 30, 1);
    Advance(30, 0.25);
    driver.Settle();
    EXPECT_EQ(BoardRequests(), 6);
    Tap("gameScores");
    ExpectText("گزارش این بازی هنوز آماده نیست");
    Key(Qt::Key_Back);
    Click("closeResults");
    ReachMainPage();
    EXPECT_FALSE(GameResultsBridge::instance->hasResult && FindShown("gameScores"));
}

TEST_F(VotesTest, AJudgeSeesTheScoreboardAfterHisSheet) {
    ExpectSheetFirst(0);
}

TEST_F(VotesTest, AScoreboardThatArrivesDuringTheJudgingCoversNoSheet) {
    ExpectSheetFirst(3);
}

TEST_F(VotesTest, AGameWithoutManagementHasOnlyTheClassicResults) {
    Play(false);
    Finish();
    Advance(5, 0.25);
    EXPECT_EQ(BoardRequests(), 0);
    EXPECT_FALSE(FindShown("gameScores"));
}

} // namespace
} // namespace Dravelin::Results
