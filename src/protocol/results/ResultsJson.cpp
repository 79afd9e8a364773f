#include "protocol/results/ResultsJson.h"

#include "core/Contract.h"

namespace Dravelin::Results::ResultsJson {

namespace {

constexpr Contract Answers{.maxLength = 1'048'576, .maxDepth = 24, .exactNames = true};

struct Envelope {
    QString code;
    Json data;
    RECORD(code | OneOf("Ok"), data)
};

Json DataOf(const QString& text) {
    return Answers.Read<Envelope>(text).data;
}

/// The version may be left out, but not be null.
void RequireVersion(const Json& game) {
    if (game.contains("resultVersion"))
        Answers.Member<int>(game, "resultVersion", Within(1, 1));
}

template <class Report>
Report ReadReport(const QString& text, QUuid expected) {
    const Json data = DataOf(text);
    Report report = Answers.ReadPart<Report>(data);
    RequireVersion(data);
    Require(report.Game.Id == expected, "The report is of another game.");
    return report;
}

} // namespace

Scoreboard Board(const QString& text, QUuid expected) {
    return ReadReport<Scoreboard>(text, expected);
}

PersonalResult Mine(const QString& text, QUuid expected, int user) {
    PersonalResult mine = ReadReport<PersonalResult>(text, expected);
    Require(mine.UserId() == user, "The result is another user's.");
    return mine;
}

HistoryPage History(const QString& text, qint64 cursor) {
    const Json data = DataOf(text);
    HistoryPage page = Answers.ReadPart<HistoryPage>(data);
    for (const Json& item : data["items"])
        RequireVersion(item);
    Require(cursor == -1 || page.Items.isEmpty() || page.Items.first().Cursor < cursor,
            "The page does not continue the history.");
    for (HistoryEntry& entry : page.Items)
        entry.Game.ServerNowUtc = page.ServerNowUtc;
    return page;
}

RatingStatus Rating(const QString& text, QUuid expected, bool isQuery) {
    const RatingStatus status = Answers.ReadPart<RatingStatus>(DataOf(text));
    Require(status.GameId == expected, "The vote is on another game.");
    Require(isQuery ? status.ServerNowUtc.has_value() : status.HasVoted, "The answer is to another question.");
    return status;
}

void Match(const Scoreboard& board, const PersonalResult& mine) {
    Require(board.Game.Id == mine.Game.Id && board.Game.ReportId == mine.Game.ReportId,
            "The reports are not of one game.");
    if (!mine.Player)
        return;
    const ScoreRow* row = board.Find(mine.Player->UserId);
    Require(row && row->Score == mine.Player->Score && row->Winner == mine.Player->Winner,
            "The result is not the one on the scoreboard.");
}

} // namespace Dravelin::Results::ResultsJson
