#pragma once

#include "core/Record.h"

// What the backend tells of a finished game. `ResultsJson` reads its answers and refuses those that contradict
// themselves. Written by `ToJson`, the records are the data of such an answer.

namespace Dravelin::Results {

/// The identity and state of one finished game.
struct ResultGame {
    /// The `roomIdentity` of its room.
    QUuid Id;
    QUuid ReportId;
    std::optional<QUuid> PublicCompetitionId;
    std::optional<int> OfficialCompetitionId;
    /// Put together on the device, before the backend had a report.
    bool LocalOnly = false;
    int ScenarioId = 0;
    int RoomType = 0;
    int RoomId = 1;
    /// "friendly", "public" or "official".
    QString Kind = "friendly";
    QString ArchiveState;
    /// How far the prizes of a public competition are: "Settled", "Judging" or a state before these.
    std::optional<QString> PublicState;
    QDateTime StartedUtc;
    QDateTime EndedUtc;
    /// The backend's time as it told of the game.
    QDateTime ServerNowUtc;
    /// The backend gives out no reports in another state.
    QString ResultState = "Accepted";

    static void Fields(auto& self, auto&& field) {
        field("gameGuid", self.Id | Filled());
        field("reportId", self.ReportId | Filled());
        field("scenarioId", self.ScenarioId | AtLeast(0));
        field("roomType", self.RoomType | Within(0, 1));
        field("roomId", self.RoomId | AtLeast(1));
        field("gameKind", self.Kind | OneOf("friendly", "public", "official"));
        field("startedAtUtc", self.StartedUtc | InUtc());
        field("gameplayEndedAtUtc", self.EndedUtc | InUtc());
        field("archiveState", self.ArchiveState | UpTo(24));
        field("publicCompetitionState", self.PublicState | UpTo(40));
        field("publicCompetitionId", self.PublicCompetitionId | Filled());
        field("officialCompetitionId", self.OfficialCompetitionId | AtLeast(1));
        field("resultState", self.ResultState | OneOf("Accepted"));
    }

    std::string_view Contradiction() const {
        if (EndedUtc < StartedUtc)
            return "ended before it started";
        return OfficialCompetitionId && Kind != "official" ? "belongs to a competition of another kind" : "";
    }

    /// In whole seconds.
    qint64 Duration() const { return StartedUtc.msecsTo(EndedUtc) / 1000; }
};

struct ScoreAward {
    std::optional<QString> Title;
    qint64 Diamonds = 0;
    std::optional<int> CardId;

    static void Fields(auto& self, auto&& field) {
        field("title", self.Title | UpTo(300));
        field("diamonds", self.Diamonds | AtLeast(0));
        field("cardId", self.CardId | AtLeast(1));
    }
};

/// One player on the scoreboard.
struct ScoreRow {
    int UserId = 0;
    QString Name;
    int AvatarId = 0;
    int Score = 0;
    /// The row's place, from 1, also among equal scores.
    int Rank = 0;
    bool Winner = false;
    /// "Pending", "Granted" or another state of the prize.
    std::optional<QString> GrantState;
    /// The place by which prizes are given.
    std::optional<int> AwardRank;
    std::optional<ScoreAward> Award;

    static void Fields(auto& self, auto&& field) {
        field("userId", self.UserId | AtLeast(1));
        field("displayName", self.Name | UpTo(300));
        field("avatarId", self.AvatarId | AtLeast(0));
        field("score", self.Score);
        field("scoreRank", self.Rank);
        field("isWinner", self.Winner);
        field("grantState", self.GrantState | UpTo(40));
        field("awardRank", self.AwardRank | AtLeast(1));
        field("award", self.Award);
    }
};

struct Scoreboard {
    ResultGame Game;
    /// The highest score first; among equal scores, the lowest `UserId`.
    QList<ScoreRow> Players;

    static void Fields(auto& self, auto&& field) {
        ResultGame::Fields(self.Game, field);
        field("serverNowUtc", self.Game.ServerNowUtc | InUtc());
        field("players", self.Players | Filled() | UpTo(512) | Distinct(&ScoreRow::UserId));
    }

    std::string_view Contradiction() const {
        for (qsizetype index = 0; index < Players.size(); ++index)
            if (Players[index].Rank != index + 1)
                return "ranks its players out of order";
        const bool isOrdered = std::ranges::is_sorted(
            Players, std::greater(), [](const ScoreRow& row) { return std::pair(row.Score, -row.UserId); });
        return isOrdered ? Game.Contradiction() : "lists its players out of order";
    }

    const ScoreRow* Find(int userId) const {
        const auto row = std::ranges::find(Players, userId, &ScoreRow::UserId);
        return row == Players.end() ? nullptr : &*row;
    }
};

/// What a score in proportion to the viewers was reckoned from.
struct ScoreBasis {
    /// The most viewers at one time.
    std::optional<int> Peak;
    std::optional<int> Cap;
    std::optional<QString> Rounding;

    static void Fields(auto& self, auto&& field) {
        field("peakOnlineSpectators", self.Peak | AtLeast(0));
        field("cap", self.Cap | AtLeast(1));
        field("rounding", self.Rounding | OneOf("floor"));
    }
};

/// One line of a player's score.
struct ScoreLine {
    QString Rule;
    std::optional<QString> Ability;
    /// -1 none, 0 city, 1 deraz, 2 independent.
    int Side = -1;
    int Unit = 0;
    qint64 Count = 0;
    int Subtotal = 0;
    /// "count", "fixed" or "proportional".
    QString Kind = "count";
    /// Only for "proportional", and complete there. What the others give for it means nothing.
    std::optional<ScoreBasis> Basis;

    static void Fields(auto& self, auto&& field) {
        field("ruleCode", self.Rule | UpTo(80));
        field("abilityCode", self.Ability | UpTo(80));
        field("sideBasis", self.Side | Within(-1, 2));
        field("unitScore", self.Unit);
        field("occurrenceCount", self.Count | Within(0, std::numeric_limits<int>::max()));
        field("subtotal", self.Subtotal);
        field("calculationKind", self.Kind | OneOf("count", "fixed", "proportional"));
        if (self.Kind == "proportional")
            field("calculationBasis", self.Basis);
    }

    std::string_view Contradiction() const {
        if (Kind == "count" && Unit * Count != Subtotal)
            return "is not its unit times its count";
        const bool isComplete = Basis && Basis->Peak && Basis->Cap && Basis->Rounding;
        return Kind == "proportional" && !isComplete ? "is in proportion to nothing" : "";
    }
};

/// In the order in which they are shown.
inline constexpr std::array<std::string_view, 10> StatKeys{"likesGiven",          "dislikesGiven",
                                                           "microphoneOpenCount", "supportsGiven",
                                                           "hatesGiven",          "microphoneOpenSeconds",
                                                           "presenceSeconds",     "challengesReceived",
                                                           "challengesGiven",     "votesCast"};

/// A number for each of `StatKeys`.
class PlayerStatistics {
public:
    qint64& operator[](std::string_view key) {
        return m_values.at(size_t(std::ranges::find(StatKeys, key) - StatKeys.begin()));
    }
    qint64 operator[](std::string_view key) const { return Detail::Writable(*this)[key]; }

    static void Fields(auto& self, auto&& field) {
        for (size_t index = 0; index < StatKeys.size(); ++index)
            field(StatKeys[index], self.m_values[index] | AtLeast(0));
    }

    std::string_view Contradiction() const {
        return (*this)["microphoneOpenSeconds"] > (*this)["presenceSeconds"] ? "talked for longer than it was there"
                                                                             : "";
    }

private:
    std::array<qint64, StatKeys.size()> m_values{};
};

/// How a player did.
struct PlayerResult {
    int UserId = 0;
    int Score = 0;
    /// -1 none, 0 city, 1 deraz, 2 independent.
    int FinalSide = -1;
    bool Winner = false;
    PlayerStatistics Statistics;
    QList<ScoreLine> Lines;

    static void Fields(auto& self, auto&& field) {
        field("userId", self.UserId);
        field("score", self.Score);
        field("finalSide", self.FinalSide | Within(-1, 2));
        field("isWinner", self.Winner);
        field("statistics", self.Statistics);
        field("scoreBreakdown", self.Lines | UpTo(128));
    }

    std::string_view Contradiction() const {
        qint64 sum = 0;
        for (const ScoreLine& line : Lines)
            sum += line.Subtotal;
        return sum != Score ? "is not the sum of its lines" : "";
    }
};

/// What is kept of a game's moderator.
struct GodResult {
    int UserId = 0;
    qint64 PresenceSeconds = 0;

    static void Fields(auto& self, auto&& field) {
        field("userId", self.UserId);
        field("presenceSeconds", self.PresenceSeconds | AtLeast(0));
    }
};

/// The signed-in user's own result: `Player`, or without one `God`, for the game's moderator.
struct PersonalResult {
    ResultGame Game;
    /// "player" or "god".
    QString Role = "player";
    std::optional<PlayerResult> Player;
    std::optional<GodResult> God;

    static void Fields(auto& self, auto&& field) {
        ResultGame::Fields(self.Game, field);
        field("serverNowUtc", self.Game.ServerNowUtc | InUtc());
        field("role", self.Role | OneOf("player", "god"));
        field("player", self.Player);
        if (self.Role == "god")
            field("god", self.God);
    }

    std::string_view Contradiction() const {
        if (Player.has_value() != (Role == "player") || (!Player && !God))
            return "is not of its role";
        return PresenceSeconds() > Game.Duration() ? "lasted longer than its game" : Game.Contradiction();
    }

    int UserId() const { return Player ? Player->UserId : God->UserId; }
    /// How long the user was connected to the game.
    qint64 PresenceSeconds() const { return Player ? Player->Statistics["presenceSeconds"] : God->PresenceSeconds; }
};

struct HistoryEntry {
    qint64 Cursor = 0;
    ResultGame Game;
    /// "player" or "god".
    QString Role = "player";

    static void Fields(auto& self, auto&& field) {
        field("id", self.Cursor | AtLeast(1));
        ResultGame::Fields(self.Game, field);
        field("role", self.Role | OneOf("player", "god"));
    }

    std::string_view Contradiction() const { return Game.Contradiction(); }
};

struct HistoryPage {
    static constexpr int Size = 32;

    QDateTime ServerNowUtc;
    /// Newest first.
    QList<HistoryEntry> Items;
    bool HasMore = false;
    /// The cursor of the next page; only with `HasMore`.
    std::optional<qint64> Next;

    static void Fields(auto& self, auto&& field) {
        field("serverNowUtc", self.ServerNowUtc | InUtc());
        field("items", self.Items | Present() | OrDefault() | UpTo(Size) | Descending(&HistoryEntry::Cursor) |
                           Distinct([](const HistoryEntry& entry) { return entry.Game.Id; }));
        field("hasMore", self.HasMore);
        field("nextLastId", self.Next | AtLeast(1));
    }

    std::string_view Contradiction() const {
        const auto next = HasMore && !Items.isEmpty() ? std::optional(Items.last().Cursor) : std::nullopt;
        return Next != next || HasMore != next.has_value() ? "does not lead to its next page" : "";
    }
};

/// A player's vote on how satisfying a game was.
struct RatingStatus {
    QUuid GameId;
    bool HasVoted = false;
    /// 1 to 5; only with `HasVoted`.
    std::optional<int> Value;
    /// The last moment at which a vote is taken.
    QDateTime DeadlineUtc;
    /// Only in the answer to a question, not to a vote.
    std::optional<QDateTime> ServerNowUtc;

    static void Fields(auto& self, auto&& field) {
        field("gameGuid", self.GameId | Filled());
        field("hasVoted", self.HasVoted);
        field("value", self.Value | Within(1, 5));
        field("deadlineUtc", self.DeadlineUtc | InUtc());
        field("serverNowUtc", self.ServerNowUtc | InUtc());
    }

    std::string_view Contradiction() const { return HasVoted != Value.has_value() ? "votes without a value" : ""; }
};

} // namespace Dravelin::Results
