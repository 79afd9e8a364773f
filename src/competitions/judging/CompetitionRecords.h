#pragma once

#include "core/Contract.h"

namespace Dravelin::Competitions {

/// How far a public competition is, as the records tell it. Others are possible, and mean nothing to the client.
namespace Stage {
/// The game is being played.
inline constexpr auto Running = "Running";
/// Its result is recorded, and its judges have not begun.
inline constexpr auto AwaitingJudging = "AwaitingJudging";
inline constexpr auto Judging = "Judging";
inline constexpr auto ResultResolved = "ResultResolved";
inline constexpr auto SettlementPending = "SettlementPending";
/// The prizes are paid.
inline constexpr auto Settled = "Settled";

inline bool IsBeforeResult(const QString& stage) {
    return stage == Running || stage == AwaitingJudging || stage == Judging;
}
inline bool IsJudged(const QString& stage) {
    return stage == ResultResolved || stage == SettlementPending || stage == Settled;
}
} // namespace Stage

/// What a judge gives one of the players who are tied.
struct JudgeRating {
    static constexpr int Lowest = 1;
    static constexpr int Highest = 10;

    int userId = 0;
    int value = 0;
    RECORD(userId | AtLeast(1), value | Within(Lowest, Highest))

    bool operator==(const JudgeRating&) const = default;
};

/// One judge's view of the round in which the judges of a competition rate tied players.
struct JudgeState {
    static constexpr int RoundSeconds = 60;

    QUuid Competition;
    QUuid Game;
    /// Null before there is one.
    QUuid Round;
    /// A `Stage`.
    QString State;
    /// The revision of this judge's saved sheet.
    int Revision = 0;
    int Required = 0;
    int FinalCount = 0;
    bool CanJudge = false;
    /// This judge's sheet is final.
    bool Final = false;
    QDateTime Now;
    std::optional<QDateTime> Started;
    std::optional<QDateTime> Deadline;
    /// The score of the game by user.
    QMap<int, int> Candidates;
    /// The saved rating by user.
    QMap<int, int> Ratings;
};

/// One prize of a game.
struct AwardRow {
    int Rank = 0;
    int UserId = 0;
    std::optional<int> ImageCode;
    qint64 Diamonds = 0;
    std::optional<QString> Title;
    /// "Pending" or "Granted".
    QString Grant;
    /// Above 0 once it is granted, and of no meaning before.
    qint64 AwardId = 0;

    static void Fields(auto& self, auto&& field) {
        field("rank", self.Rank | Within(1, 16));
        field("recipientUserId", self.UserId | AtLeast(1));
        field("imageCode", self.ImageCode | AtLeast(0));
        field("diamonds", self.Diamonds | AtLeast(0));
        field("title", self.Title | UpTo(300));
        field("grantState", self.Grant | OneOf("Pending", "Granted"));
        field("awardId", self.AwardId | OrDefault());
    }

    std::string_view Contradiction() const { return IsGranted() && AwardId < 1 ? "is granted without an award" : ""; }

    bool IsGranted() const { return Grant == "Granted"; }
};

struct AwardResult {
    QUuid Competition;
    /// None while the competition has no game.
    std::optional<QUuid> Game;
    /// A `Stage`.
    QString State;
    QList<AwardRow> Awards;

    static void Fields(auto& self, auto&& field) {
        field("competitionId", self.Competition | Filled());
        field("gameGuid", self.Game | Filled());
        field("currentState", self.State | UpTo(40));
        field("awards", self.Awards | OrDefault() | UpTo(16) | Distinct(&AwardRow::Rank) | Distinct(&AwardRow::UserId));
    }

    std::string_view Contradiction() const {
        return IsSettled() && !std::ranges::all_of(Awards, &AwardRow::IsGranted) ? "is settled with a pending prize"
                                                                                 : "";
    }

    bool IsSettled() const { return State == Stage::Settled; }
};

/// What a room tells of the competition that is played in it.
struct StageRecord {
    QUuid Game;
    QUuid Competition;
    /// The room has the game's local result.
    bool ResultReady = false;
    /// A `Stage`.
    QString State;
    /// The narrator has told the result.
    bool NarrationEnded = false;
    QString Round;

    static void Fields(auto& self, auto&& field) {
        field("gameGuid", self.Game | Filled());
        field("competitionId", self.Competition | Filled());
        field("resultReady", self.ResultReady | OrDefault());
        field("state", self.State | OrDefault());
        field("narrationEnded", self.NarrationEnded | OrDefault());
        field("judgeRoundId", self.Round | OrDefault());
    }
};

/// A round in which the user can judge.
struct JudgeInvitation {
    QUuid Competition;
    QUuid Game;
    QUuid Round;

    static void Fields(auto& self, auto&& field) {
        field("competitionId", self.Competition | Filled());
        field("gameGuid", self.Game | Filled());
        field("judgeRoundId", self.Round | Filled());
    }
};

} // namespace Dravelin::Competitions
