#include "competitions/judging/CompetitionJson.h"

#include "competitions/judging/LocalCompetitionResult.h"
#include "tests/competitions/judging/JudgingSamples.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Competitions {
namespace {

/// What is wrong with what `read` reads; empty when nothing is.
std::string ProblemOf(const std::function<void()>& read) {
    try {
        read();
        return {};
    } catch (const JsonError& error) {
        return error.what();
    }
}

/// A document with one member changed.
struct Change {
    const char* path;
    Json value;

    Json In(Json document) const {
        document[Json::json_pointer(path)] = value;
        return document;
    }
};

class CompetitionJsonTest : public CoreTest {};

TEST_F(CompetitionJsonTest, ASheetThatContradictsItselfIsRefused) {
    const Json sheet = SampleSheet{.ratings = Json::parse(R"([{"userId":3,"value":4}])")}.Data();
    const JudgeState state = CompetitionJson::Judging(sheet, SampleCompetition);
    EXPECT_EQ(state.Candidates, (QMap<int, int>{{3, 30}, {5, 25}, {7, 30}, {8, 25}}));
    EXPECT_EQ(state.Ratings, (QMap<int, int>{{3, 4}}));
    EXPECT_EQ(state.Started->msecsTo(*state.Deadline), 60'000);

    const Change faults[] = {{"/competitionId", ToJson(SampleRound)},
                             {"/receivedFinalCount", 4},
                             {"/judgeRoundId", nullptr},
                             {"/judgingStartedAtUtc", ToJson(SampleSheet::At(-90))},
                             {"/currentState", "Settled"},
                             {"/myFinalState", true},
                             {"/tieGroups/0/players/0/userId", 0},
                             {"/tieGroups/0/players", {{{"userId", 3}}}},
                             {"/tieGroups/0/players/0/userId", sheet["tieGroups"][1]["players"][0]["userId"]},
                             {"/myRatings/0/value", 0},
                             {"/myRatings/0/value", 11},
                             {"/myRatings/0/userId", 4},
                             {"/myRatings", nullptr}};
    for (const Change& fault : faults)
        EXPECT_NE(ProblemOf([&] { CompetitionJson::Judging(fault.In(sheet), SampleCompetition); }), "") << fault.path;
}

TEST_F(CompetitionJsonTest, PrizesAreEachGivenOnce) {
    const auto award = [](int rank, int user, const char* state) -> Json {
        return {{"rank", rank},
                {"recipientUserId", user},
                {"diamonds", 9'000'000'000},
                {"grantState", state},
                {"awardId", QByteArrayView(state) == "Granted" ? 1 : 0}};
    };
    const auto result = [](const char* state, const Json& awards) -> Json {
        return {{"competitionId", ToJson(SampleCompetition)}, {"currentState", state}, {"awards", awards}};
    };
    const auto problemOf = [](const Json& data) {
        return ProblemOf([&] { CompetitionJson::Result(data, SampleCompetition); });
    };
    const Json pending = {award(1, 5, "Granted"), award(2, 3, "Pending")};
    EXPECT_EQ(problemOf(result("SettlementPending", pending)), "");
    EXPECT_EQ(problemOf(result("Settled", nullptr)), "");
    EXPECT_NE(problemOf(result("Settled", pending)), "");
    EXPECT_NE(problemOf(Change{"/awards/0/awardId", 0}.In(result("SettlementPending", pending))), "");
    EXPECT_NE(problemOf(result("Judging", {award(1, 5, "Granted"), award(1, 3, "Granted")})), "");
    EXPECT_NE(problemOf(result("Judging", {award(1, 5, "Granted"), award(2, 5, "Granted")})), "");
}

TEST_F(CompetitionJsonTest, TheFirstOpenRoundIsFoundOrTheNextPage) {
    const Json open{{"currentState", "Judging"},
                    {"canJudge", true},
                    {"competitionId", ToJson(SampleCompetition)},
                    {"gameGuid", ToJson(Results::SampleGameId)},
                    {"judgeRoundId", ToJson(SampleRound)}};
    const Json over{{"currentState", "Settled"}, {"canJudge", false}, {"judgeRoundId", ""}};
    const Json next = ToJson(SampleRound);
    const auto found = CompetitionJson::Mine({{"items", {over, open}}, {"hasMore", true}, {"nextLastId", next}});
    ASSERT_TRUE(found.Open);
    EXPECT_EQ(found.Open->Round, SampleRound);
    const auto none = CompetitionJson::Mine({{"items", {over}}, {"hasMore", true}, {"nextLastId", next}});
    EXPECT_EQ(none.Next, SampleRound);
    EXPECT_FALSE(CompetitionJson::Mine({{"hasMore", false}}).Next);
    EXPECT_NE(ProblemOf([&] { CompetitionJson::Mine({{"items", {over}}, {"hasMore", true}}); }), "");
}

LocalCompetitionResult Whole(const Json& firstPage) {
    return {firstPage, SamplePlayer, Results::SampleGameId};
}

TEST_F(CompetitionJsonTest, ALocalResultIsPutTogetherFromItsPages) {
    for (const int lines : {0, 16, 17, 128}) {
        LocalCompetitionResult result = Whole(SampleLocalPage(0, lines));
        for (int page = result.PageCount() - 1; page >= 0; --page)
            result.Add(SampleLocalPage(page, lines));
        ASSERT_TRUE(result.IsComplete()) << lines;
        const Results::LocalResult& value = result.Value();
        EXPECT_TRUE(value.Board.Game.LocalOnly);
        EXPECT_EQ(value.Board.Game.PublicCompetitionId, SampleCompetition);
        EXPECT_EQ(value.Mine->Player->Lines.size(), lines);
    }
    EXPECT_FALSE(Whole(SampleLocalPage(0, 17)).IsComplete());
    EXPECT_EQ(Whole(SampleLocalPage(0, 0, "god")).Value().Mine->PresenceSeconds(), 3000);
    EXPECT_FALSE(Whole(SampleLocalPage(0, 0, "spectator")).Value().Mine);

    Json scaled = SampleLocalPage(0, 1);
    scaled["lines"][0].update({{"calculationKind", "proportional-floor"},
                               {"sideBasis", "Nobody"},
                               {"calculationBasis", {{"peakOnlineSpectators", 4}, {"cap", 9}, {"rounding", "floor"}}}});
    const Results::ScoreLine line = Whole(scaled).Value().Mine->Player->Lines[0];
    EXPECT_EQ(line.Kind, "proportional");
    EXPECT_EQ(line.Side, -1);
}

TEST_F(CompetitionJsonTest, ALocalResultThatContradictsItselfIsRefused) {
    const Change faults[] = {{"/userId", 12},
                             {"/gameGuid", ToJson(SampleRound)},
                             {"/page", 1},
                             {"/pages", 2},
                             {"/lineCount", 2},
                             {"/lines/0/subtotal", 7},
                             {"/role", "spectator"},
                             {"/role", "god"},
                             {"/personal", nullptr},
                             {"/personal/userId", 20},
                             {"/personal/score", 5},
                             {"/personal/isWinner", false},
                             {"/personal/statistics/microphoneOpenSeconds", 11},
                             {"/personal/statistics/presenceSeconds", 3601},
                             {"/players/2/userId", 19},
                             {"/players/1/scoreRank", 1},
                             {"/gameplayEndedAtUtc", "2026-01-02T19:00:00Z"}};
    for (const Change& fault : faults)
        EXPECT_NE(ProblemOf([&] { Whole(fault.In(SampleLocalPage(0, 1))); }), "") << fault.path;

    LocalCompetitionResult result = Whole(SampleLocalPage(0, 40));
    result.Add(SampleLocalPage(1, 40));
    EXPECT_NE(ProblemOf([&] { result.Add(Change{"/lines/3/unitScore", 4}.In(SampleLocalPage(1, 40))); }), "");
    EXPECT_NE(ProblemOf([&] { result.Add(SampleLocalPage(2, 41)); }), "");
    EXPECT_FALSE(result.IsComplete());
}

} // namespace
} // namespace Dravelin::Competitions
