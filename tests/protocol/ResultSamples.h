#pragma once

#include "protocol/results/GameResults.h"

namespace Dravelin::Results {

inline const QUuid SampleGameId("3f2504e0-4f89-41d3-9a0c-0305e82c3301");

/// An hour's friendly game.
inline ResultGame SampleGame(QUuid id = SampleGameId) {
    const QDateTime start(QDate(2026, 1, 2), QTime(20, 0), Qt::UTC);
    ResultGame game;
    game.Id = id;
    game.ReportId = QUuid::createUuidV5(id, QString("report"));
    game.ScenarioId = 2;
    game.RoomId = 7;
    game.ArchiveState = "Complete";
    game.StartedUtc = start;
    game.EndedUtc = start.addSecs(3600);
    game.ServerNowUtc = start.addSecs(3602);
    return game;
}

/// So many players, from number 1 on; those with an odd number won.
inline Scoreboard SampleBoard(int players = 3) {
    Scoreboard board{SampleGame()};
    for (int number = 1; number <= players; ++number) {
        ScoreRow row{.UserId = number, .Name = QString("بازیکن %1").arg(number), .AvatarId = number};
        row.Score = 10 * ((players - number) / 2);
        row.Rank = number;
        row.Winner = number % 2 == 1;
        board.Players.append(row);
    }
    return board;
}

/// The result of this user of the board.
inline PersonalResult SampleResult(int user = 1, const Scoreboard& board = SampleBoard()) {
    const ScoreRow& row = *board.Find(user);
    PlayerResult player{.UserId = user, .Score = row.Score, .FinalSide = 1, .Winner = row.Winner};
    for (qint64 value = 1; const std::string_view key : StatKeys)
        player.Statistics[key] = value++ * 60;
    player.Statistics["presenceSeconds"] = 3540;
    player.Lines = {
        {.Rule = "ability-success", .Ability = "Nato", .Side = 1, .Unit = 5, .Count = 3, .Subtotal = 15},
        {.Rule = "personal-win", .Subtotal = row.Score - 11, .Kind = "fixed"},
        {.Rule = "peak-spectators", .Subtotal = 2, .Kind = "proportional", .Basis = ScoreBasis{8, 20, "floor"}},
        {.Rule = "disconnect", .Unit = -3, .Count = 2, .Subtotal = -6}};
    return {.Game = board.Game, .Player = player};
}

inline PersonalResult SampleModerator(int user = 1) {
    return {.Game = SampleGame(), .Role = "god", .God = GodResult{user, 754}};
}

/// So many games, the newest with this cursor.
inline HistoryPage SampleHistory(int games = 3, qint64 newest = 100, bool hasMore = false) {
    HistoryPage page{.ServerNowUtc = SampleGame().ServerNowUtc, .HasMore = hasMore};
    for (int index = 0; index < games; ++index) {
        const qint64 cursor = newest - index;
        page.Items.append({cursor, SampleGame(QUuid::createUuidV5(SampleGameId, QString::number(cursor)))});
    }
    if (hasMore)
        page.Next = page.Items.last().Cursor;
    return page;
}

inline RatingStatus SampleVote(std::optional<int> value = {}) {
    const QDateTime now = SampleGame().ServerNowUtc;
    return {SampleGameId, value.has_value(), value, now.addSecs(90), now};
}

inline QString AnswerWith(const Json& data) {
    return QString::fromUtf8(WriteJson({{"code", "Ok"}, {"data", data}}));
}

} // namespace Dravelin::Results
