#pragma once

#include "protocol/results/GameResults.h"

namespace Dravelin::Local {

struct GameStory;

struct GameVote {
    int userId = 0;
    QUuid requestId;
    int value = 0;

    RECORD(userId, requestId, value)
};

/// What a game has left: its scoreboard, how each person in it did, and their votes.
struct GameReport {
    GameReport() = default;
    explicit GameReport(const GameStory& story);

    /// In a player's history. Later games have higher ones.
    qint64 id = 0;
    Results::Scoreboard board;
    QList<Results::PlayerResult> players;
    QList<Results::GodResult> gods;
    QList<GameVote> votes;

    const Results::PlayerResult* PlayerOf(int userId) const;
    const Results::GodResult* GodOf(int userId) const;
    const GameVote* VoteOf(int userId) const;
    QDateTime VoteDeadline() const;
    /// Puts the scoreboard in order.
    void Rank();

    RECORD(id, board, players, gods, votes)
};

} // namespace Dravelin::Local
