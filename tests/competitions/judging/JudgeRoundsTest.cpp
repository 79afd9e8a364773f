#include "competitions/judging/JudgeRounds.h"

#include "tests/competitions/judging/JudgingBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Competitions {
namespace {

class JudgeRoundsTest : public CoreTest {
public:
    JudgeRoundsTest() {
        QObject::connect(&rounds, &JudgeRounds::opened, [this] { ++opened; });
        QObject::connect(&rounds, &JudgeRounds::finalized, [this] { ++finalized; });
    }
    void Step(double seconds) override {
        CoreTest::Step(seconds);
        rounds.Tick();
    }
    void Begin(bool again) { Await(rounds.Begin({SampleCompetition, Results::SampleGameId, SampleRound}, again)); }

    std::shared_ptr<JudgingBackend> backend = std::make_shared<JudgingBackend>();
    JudgeRounds rounds{CompetitionClient({backend, "token"}, {})};
    int opened = 0;
    int finalized = 0;
};

TEST_F(JudgeRoundsTest, ARoundOpensByItselfOnce) {
    backend->refusal = 500;
    Begin(false);
    EXPECT_EQ(opened, 0);
    // It was not read, so it is still to be opened.
    Begin(false);
    Begin(false);
    EXPECT_EQ(opened, 1);
    Begin(true);
    EXPECT_EQ(opened, 2);

    backend->sheet.isFinal = true;
    Advance(5);
    EXPECT_EQ(finalized, 1);
}

TEST_F(JudgeRoundsTest, ARoundOpensAlsoForASheetThatWasOpenedBefore) {
    backend->sheet.state = "AwaitingJudging";
    Await(rounds.Open(SampleCompetition));
    // The room knows of the round before the sheet does.
    Begin(false);
    EXPECT_EQ(opened, 0);
    backend->travelSeconds = 0.3;
    Advance(2.1);
    backend->sheet.state = "Judging";
    Begin(false);
    EXPECT_EQ(opened, 1);
}

TEST_F(JudgeRoundsTest, TheSearchPausesAfterFourPages) {
    backend->emptyPages = 5;
    Forget(rounds.Discover());
    Advance(2);
    EXPECT_EQ(backend->requests.size(), 4);
    EXPECT_EQ(opened, 0);
    Advance(2);
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(backend->requests[1].path.startsWith("public-competitions/judging/mine?count=50&lastId="));
}

TEST_F(JudgeRoundsTest, ARoundThatWasFoundOpensOnceItsSheetCanBeRead) {
    backend->refusedSheets = 3;
    Forget(rounds.Discover());
    Advance(1);
    EXPECT_EQ(opened, 0);
    Advance(10);
    EXPECT_EQ(opened, 1);
}

TEST_F(JudgeRoundsTest, ASheetAtWorkIsNeverGivenUp) {
    const auto ask = [&] { return Await(rounds.Open(QUuid::createUuid())); };
    // None of these is the competition that the backend tells of, so nothing is known of them.
    for (int sheet = 0; sheet < JudgeRounds::MostSheets; ++sheet)
        ask();
    EXPECT_NO_THROW(ask());
    backend->travelSeconds = 1;
    Advance(2.5);
    EXPECT_THROW(ask(), std::runtime_error);
}

} // namespace
} // namespace Dravelin::Competitions
