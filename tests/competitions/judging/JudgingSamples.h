#pragma once

#include "core/Time.h"
#include "tests/protocol/ResultSamples.h"

namespace Dravelin::Competitions {

inline const QUuid SampleCompetition("7d444840-9dc0-11d1-b245-5ffdce74fad2");
inline const QUuid SampleRound("9b2e9d0c-1c43-4f6e-8a5e-0d7a3f2a6c11");
inline constexpr int SamplePlayer = 11;

/// A judge's sheet as the backend keeps it. Its minute runs by the test's clock.
struct SampleSheet {
    QUuid game = Results::SampleGameId;
    /// Null before there is one.
    QUuid round = SampleRound;
    QString state = "Judging";
    int revision = 0;
    bool isFinal = false;
    double deadline = Time::Real() + 60;
    /// The score by user.
    QMap<int, int> tied{{3, 30}, {5, 25}, {7, 30}, {8, 25}};
    Json ratings = Json::array();

    /// The backend's clock is not the device's.
    static QDateTime At(double time) {
        return QDateTime(QDate(2031, 5, 6), QTime(7, 8), Qt::UTC).addMSecs(qint64(time * 1000));
    }
    bool IsOpen() const { return state == "Judging" && !isFinal && Time::Real() < deadline; }

    Json Data() const {
        Json groups = Json::array();
        for (const int score : QSet<int>(tied.begin(), tied.end())) {
            Json players = Json::array();
            for (const int user : tied.keys(score))
                players.push_back({{"userId", user}});
            groups.push_back({{"score", score}, {"players", players}});
        }
        Json data{{"competitionId", ToJson(SampleCompetition)},
                  {"gameGuid", ToJson(game)},
                  {"currentState", state},
                  {"myDraftRevision", revision},
                  {"requiredJudgeCount", 3},
                  {"receivedFinalCount", 1},
                  {"canJudge", IsOpen()},
                  {"myFinalState", isFinal},
                  {"serverNowUtc", ToJson(At(Time::Real()))},
                  {"tieGroups", groups},
                  {"myRatings", ratings}};
        if (!round.isNull())
            data.update({{"judgeRoundId", ToJson(round)},
                         {"judgingStartedAtUtc", ToJson(At(deadline).addSecs(-60))},
                         {"deadlineUtc", ToJson(At(deadline))}});
        return data;
    }

    /// Takes a draft or a final sheet, and answers with its acknowledgement.
    Json Save(const Json& ballot, bool asFinal) {
        revision = ballot["expectedDraftRevision"].get<int>() + 1;
        isFinal = asFinal;
        ratings = ballot["ratings"];
        return {{"competitionId", ToJson(SampleCompetition)},
                {"judgeRoundId", ballot["judgeRoundId"]},
                {"draftRevision", revision},
                {"isFinal", isFinal},
                {"ratings", ratings}};
    }
};

/// The page of a local result in which the user has so many score lines.
inline Json SampleLocalPage(int number, int lineCount, const QString& role = "player") {
    constexpr int PerPage = 16;
    Json lines = Json::array();
    for (int index = number * PerPage; index < std::min(lineCount, (number + 1) * PerPage); ++index)
        lines.push_back({{"sideBasis", "City"},
                         {"ruleCode", "personal-win"},
                         {"calculationKind", "count"},
                         {"occurrenceCount", 2},
                         {"unitScore", 3},
                         {"subtotal", 6}});
    Json page{{"userId", SamplePlayer},
              {"gameGuid", ToJson(Results::SampleGameId)},
              {"competitionId", ToJson(SampleCompetition)},
              {"page", number},
              {"pages", std::max(1, (lineCount + PerPage - 1) / PerPage)},
              {"lineCount", lineCount},
              {"lines", lines}};
    if (number > 0)
        return page;
    Json players = Json::array();
    for (const int user : {SamplePlayer, 20, 21})
        players.push_back({{"userId", user},
                           {"displayName", "نام"},
                           {"avatarId", 2},
                           {"score", user == SamplePlayer ? 6 * lineCount : -1},
                           {"scoreRank", players.size() + 1},
                           {"isWinner", user == SamplePlayer}});
    Json personal{{"userId", SamplePlayer}, {"presenceSeconds", 3000}};
    if (role == "player") {
        personal.update({{"score", 6 * lineCount}, {"finalSide", 1}, {"isWinner", true}});
        for (const std::string_view key : Results::StatKeys)
            personal["statistics"][std::string(key)] = 10;
    }
    page.update({{"role", role},
                 {"scenarioId", 2},
                 {"roomType", 0},
                 {"roomId", 7},
                 {"startedAtUtc", "2026-01-02T20:00:00Z"},
                 {"gameplayEndedAtUtc", "2026-01-02T21:00:00Z"},
                 {"players", players}});
    if (role != "spectator")
        page["personal"] = personal;
    return page;
}

} // namespace Dravelin::Competitions
