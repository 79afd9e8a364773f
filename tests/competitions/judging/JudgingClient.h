#pragma once

#include "competitions/judging/PublicCompetitionBridge.h"
#include "tests/competitions/judging/JudgingSamples.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Competitions {

/// The whole client, with a backend that has one game of a public competition: its scoreboard, its judges' round and
/// its prizes.
class JudgingClient : public RoomsClient {
public:
    JudgingClient() {
        using Local::Request;
        const auto serve = [&](const char* method, const char* path, auto answer) {
            Https().Route(method, path, [answer](const Request& request) {
                return Local::Response::FromJson({{"code", "Ok"}, {"data", answer(request)}});
            });
        };
        const auto ballotOf = [](const Request& request) { return ParseJson(request.body); };
        serve("GET", "games/{id}/scoreboard", [this](const Request&) { return ToJson(board); });
        serve("GET", "public-competitions/{id}/judging", [this](const Request&) { return sheet.Data(); });
        serve("POST", "public-competitions/{id}/judging/draft",
              [=, this](const Request& request) { return sheet.Save(ballotOf(request), false); });
        serve("POST", "public-competitions/{id}/judging/finalize",
              [=, this](const Request& request) { return sheet.Save(ballotOf(request), true); });
        serve("GET", "public-competitions/judging/mine", [this](const Request&) -> Json {
            return {{"items",
                     {{{"currentState", sheet.state},
                       {"canJudge", sheet.IsOpen()},
                       {"competitionId", ToJson(SampleCompetition)},
                       {"gameGuid", ToJson(sheet.game)},
                       {"judgeRoundId", ToJson(sheet.round)}}}},
                    {"hasMore", false}};
        });
        serve("GET", "public-competitions/{id}/result", [this](const Request&) -> Json {
            return {{"competitionId", ToJson(SampleCompetition)},
                    {"gameGuid", ToJson(awardedGame)},
                    {"currentState", sheet.state},
                    {"awards", awards}};
        });
        LaunchToMainPage();
        BeginRound(SampleTies(4));
    }

    /// So many players of the board, two on each score.
    static QMap<int, int> SampleTies(int players) {
        QMap<int, int> tied;
        for (const Results::ScoreRow& row : Results::SampleBoard(players + 1).Players.sliced(1))
            tied[row.UserId] = row.Score;
        return tied;
    }
    void BeginRound(const QMap<int, int>& tied) {
        board = Results::SampleBoard(int(tied.size()) + 1);
        sheet = {.tied = tied};
    }

    static PublicCompetitionBridge& Bridge() { return *PublicCompetitionBridge::Active; }
    static ResultsContext Account() { return ResultsContext::ReadCurrent().value(); }

    /// Finds the round as a judge does who was not in the room.
    void ReachSheet() {
        Bridge().DiscoverJudging();
        Reach("finalizeJudging");
        Expect("the candidates' names", [&] { return FindShown("rate2")->isEnabled(); });
    }
    void OpenAwards() { Bridge().OpenPublicResult(Account(), awardedGame, SampleCompetition); }

    SampleSheet sheet;
    Results::Scoreboard board;
    QUuid awardedGame = Results::SampleGameId;
    Json awards = Json::array();
};

} // namespace Dravelin::Competitions
