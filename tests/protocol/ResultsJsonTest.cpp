#include "protocol/results/ResultsJson.h"
#include "core/Contract.h"
#include "tests/protocol/ResultSamples.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Results {
namespace {

/// What is replaced in a sound document: a JSON pointer and its new value, where a discarded one removes it.
struct Change {
    const char* where;
    Json value;
};

QString Changed(Json data, const Change& change) {
    const Json::json_pointer place(change.where);
    if (change.value.is_discarded())
        data.at(place.parent_pointer()).erase(place.back());
    else
        data[place] = change.value;
    return AnswerWith(data);
}

const Json Removed = Json(Json::value_t::discarded);

void ExpectEach(const Json& data, std::initializer_list<Change> changes, auto read, bool isRefused) {
    for (const Change& change : changes) {
        SCOPED_TRACE(change.where + (' ' + (change.value.is_discarded() ? "removed" : change.value.dump())));
        if (isRefused)
            EXPECT_THROW(read(Changed(data, change)), JsonError);
        else
            EXPECT_NO_THROW(read(Changed(data, change)));
    }
}

TEST(ResultsJson, ReadsAScoreboardOnlyWhenItKeepsToEveryRule) {
    const auto read = [](const QString& text) { return ResultsJson::Board(text, SampleGameId); };
    const Scoreboard sample = SampleBoard();
    const Json data = ToJson(sample);
    EXPECT_EQ(WriteRecord(read(AnswerWith(data))), WriteRecord(sample));

    ExpectEach(data,
               {{"/resultVersion", 1},
                {"/officialCompetitionId", nullptr},
                {"/unknown", {{"a", 1}}},
                {"/startedAtUtc", "2026-01-02T20:00:00.1234567Z"},
                {"/players/0/award", {{"diamonds", 9'223'372'036'854'775'807}}}},
               read, false);
    ExpectEach(data,
               {{"/gameGuid", "3f2504e0-4f89-41d3-9a0c-0305e82c3302"},
                {"/reportId", QUuid().toString()},
                {"/scenarioId", 3.0},
                {"/scenarioId", "3"},
                {"/roomId", Removed},
                {"/gameKind", "private"},
                {"/resultState", "Pending"},
                {"/resultVersion", 2},
                {"/resultVersion", nullptr},
                {"/officialCompetitionId", 4},
                {"/startedAtUtc", "2026-01-02T20:00:00.12345678Z"},
                {"/startedAtUtc", "2026-01-02T20:00:00"},
                {"/startedAtUtc", "2026-01-02T22:00:00Z"},
                {"/players", Json::array()},
                {"/players/1/scoreRank", 1},
                {"/players/1/userId", 1},
                {"/players/1/score", 11},
                {"/players/1/userId", 9},
                {"/players/0/award", Json::object()}},
               read, true);
}

TEST(ResultsJson, OpensOnlyASoundEnvelope) {
    const auto read = [](const QString& text) { return ResultsJson::Rating(text, SampleGameId, true); };
    const QString sound = AnswerWith(ToJson(SampleVote()));
    EXPECT_NO_THROW(read(sound + " \n"));
    EXPECT_NO_THROW(read(sound.leftJustified(1'048'576)));
    for (const QString& text :
         {sound.leftJustified(1'048'577), sound + "{}", sound + "//", QString(sound).replace("Ok", "ok"),
          QString(sound).replace(R"("hasVoted")", R"("hasVoted":false,"hasVoted")"), QString("[]"), QString()})
        EXPECT_THROW(read(text), JsonError);
}

TEST(ResultsJson, ReadsAPersonalResultThatAddsUp) {
    const auto read = [](const QString& text) { return ResultsJson::Mine(text, SampleGameId, 1); };
    const Json player = ToJson(SampleResult());
    EXPECT_EQ(WriteRecord(read(AnswerWith(player))), WriteRecord(SampleResult()));
    ExpectEach(player,
               {{"/god", {{"userId", 9}, {"presenceSeconds", 0}}},
                {"/player/scoreBreakdown/0/calculationBasis", {{"cap", 0}, {"rounding", "none"}}}},
               read, false);
    ExpectEach(player,
               {{"/player/userId", 2},
                {"/player/statistics/votesCast", Removed},
                {"/player/statistics/microphoneOpenSeconds", 3541},
                {"/player/statistics/presenceSeconds", 3601},
                {"/player/scoreBreakdown/0/unitScore", 6},
                {"/player/scoreBreakdown/1/subtotal", 0},
                {"/player/scoreBreakdown/2/calculationBasis/rounding", "ceiling"},
                {"/player/scoreBreakdown/2/calculationBasis/cap", Removed},
                {"/player", nullptr},
                {"/role", "god"},
                {"/role", "viewer"}},
               read, true);

    const Json god = ToJson(SampleModerator());
    EXPECT_EQ(read(AnswerWith(god)).PresenceSeconds(), 754);
    ExpectEach(god,
               {{"/god/userId", 2}, {"/god/presenceSeconds", 3601}, {"/god", nullptr}, {"/player", player["player"]}},
               read, true);
}

TEST(ResultsJson, MatchesAResultWithItsScoreboard) {
    const Scoreboard board = SampleBoard();
    EXPECT_NO_THROW(ResultsJson::Match(board, SampleResult(2)));
    EXPECT_NO_THROW(ResultsJson::Match(board, SampleModerator(99)));
    PersonalResult other = SampleResult();
    other.Game.ReportId = SampleGameId;
    EXPECT_THROW(ResultsJson::Match(board, other), JsonError);
    for (const auto change :
         {+[](PlayerResult& player) { player.UserId = 9; }, +[](PlayerResult& player) { player.Score++; },
          +[](PlayerResult& player) { player.Winner = false; }}) {
        PersonalResult mine = SampleResult();
        change(*mine.Player);
        EXPECT_THROW(ResultsJson::Match(board, mine), JsonError);
    }
}

TEST(ResultsJson, ReadsAPageThatContinuesTheHistory) {
    const auto read = [](const QString& text) { return ResultsJson::History(text, 101); };
    const Json data = ToJson(SampleHistory(3, 100, true));
    const HistoryPage page = read(AnswerWith(data));
    EXPECT_EQ(page.Next, 98);
    EXPECT_EQ(page.Items[2].Game.ServerNowUtc, page.ServerNowUtc);

    const Json empty = ToJson(SampleHistory(0));
    ExpectEach(empty, {{"/items", nullptr}}, read, false);
    ExpectEach(empty, {{"/items", Removed}, {"/hasMore", true}, {"/nextLastId", 7}}, read, true);
    ExpectEach(data,
               {{"/items/0/id", 101},
                {"/items/1/id", 100},
                {"/items/1/gameGuid", data["items"][0]["gameGuid"]},
                {"/items/1/resultVersion", 2},
                {"/nextLastId", 99},
                {"/hasMore", false}},
               read, true);
}

TEST(ResultsJson, ReadsAVoteByWhatWasAsked) {
    const auto query = [](const QString& text) { return ResultsJson::Rating(text, SampleGameId, true); };
    const auto answer = [](const QString& text) { return ResultsJson::Rating(text, SampleGameId, false); };
    const Json open = ToJson(SampleVote());
    const Json voted = ToJson(SampleVote(4));
    EXPECT_EQ(answer(AnswerWith(voted)).Value, 4);
    ExpectEach(voted, {{"/serverNowUtc", Removed}}, answer, false);
    ExpectEach(voted, {{"/serverNowUtc", Removed}, {"/value", nullptr}, {"/value", 6}}, query, true);
    ExpectEach(open, {{"/hasVoted", false}}, query, false);
    ExpectEach(open, {{"/hasVoted", false}}, answer, true);
}

} // namespace
} // namespace Dravelin::Results
