#include "localserver/results/GameReport.h"

#include "localserver/results/GameStory.h"

namespace Dravelin::Local {
namespace {

using Results::ScoreLine;
using Kind = GameDeed::Kind;

constexpr int Deraz = 1;
constexpr int MostViewersCounted = 20;
constexpr int ScoreOfFullHouse = 20;
constexpr int VoteSeconds = 15 * 60;

/// What one member has done.
class Deeds {
public:
    Deeds(const GameStory& story, int seat) : m_story(story), m_seat(seat) {}

    int Count(std::initializer_list<Kind> kinds, int GameDeed::* seat = &GameDeed::seat) const {
        return int(std::ranges::count_if(m_story.deeds, [&](const GameDeed& deed) {
            return deed.*seat == m_seat && std::ranges::find(kinds, deed.kind) != kinds.end();
        }));
    }
    int CountAgainstDeraz(Kind kind) const {
        return int(std::ranges::count_if(m_story.deeds, [&](const GameDeed& deed) {
            return deed.seat == m_seat && deed.kind == kind && m_story.members.value(deed.target).side == Deraz;
        }));
    }
    QMap<QString, int> Abilities() const {
        QMap<QString, int> uses;
        for (const GameDeed& deed : m_story.deeds) {
            if (deed.seat == m_seat && deed.kind == Kind::Ability)
                ++uses[deed.ability];
        }
        return uses;
    }

private:
    const GameStory& m_story;
    const int m_seat;
};

Results::PlayerStatistics StatisticsOf(const GameStory::Member& member, const Deeds& deeds, qint64 gameSeconds) {
    Results::PlayerStatistics statistics;
    statistics["likesGiven"] = deeds.Count({Kind::Like});
    statistics["dislikesGiven"] = deeds.Count({Kind::DisLike});
    statistics["supportsGiven"] = deeds.Count({Kind::Support});
    statistics["hatesGiven"] = deeds.Count({Kind::Hate});
    statistics["challengesGiven"] = deeds.Count({Kind::Challenge});
    statistics["challengesReceived"] = deeds.Count({Kind::Challenge}, &GameDeed::target);
    statistics["votesCast"] = deeds.Count({Kind::DefenceVote, Kind::ExitVote, Kind::DangVote});
    statistics["microphoneOpenCount"] = member.microphoneOpenings;
    const qint64 presence = std::min(qint64(member.presentSeconds), gameSeconds);
    statistics["presenceSeconds"] = presence;
    statistics["microphoneOpenSeconds"] = std::min(qint64(member.microphoneSeconds), presence);
    return statistics;
}

QList<ScoreLine> ScoreOf(const GameStory& story, const GameStory::Member& member, const Deeds& deeds) {
    QList<ScoreLine> lines;
    const auto once = [&](const QString& rule, int score, bool isEarned, int side = -1) {
        if (isEarned)
            lines.append({.Rule = rule, .Side = side, .Unit = score, .Count = 1, .Subtotal = score, .Kind = "fixed"});
    };
    const auto each = [&](const QString& rule, int score, int count, int side = -1,
                          const std::optional<QString>& ability = {}) {
        if (count > 0)
            lines.append({.Rule = rule,
                          .Ability = ability,
                          .Side = side,
                          .Unit = score,
                          .Count = count,
                          .Subtotal = score * count});
    };

    once("personal-win", 50, member.side == story.winner, member.side);
    for (const auto& [ability, uses] : deeds.Abilities().asKeyValueRange())
        each("ability-success", 10, uses, member.side, ability);
    if (member.side != Deraz) {
        each("nomination-vote-deraz", 3, deeds.CountAgainstDeraz(Kind::DefenceVote), member.side);
        each("deng-vote-deraz", 3, deeds.CountAgainstDeraz(Kind::DangVote), member.side);
        each("exit-vote-deraz", 5, deeds.CountAgainstDeraz(Kind::ExitVote), member.side);
    }
    once("never-defended", 8, deeds.Count({Kind::Defence}) == 0);
    if (const int viewers = std::min(story.mostViewers, MostViewersCounted); viewers > 0)
        lines.append({.Rule = "peak-spectators",
                      .Unit = ScoreOfFullHouse,
                      .Count = 1,
                      .Subtotal = ScoreOfFullHouse * viewers / MostViewersCounted,
                      .Kind = "proportional",
                      .Basis = Results::ScoreBasis{story.mostViewers, MostViewersCounted, "floor"}});
    each("disconnect", -5, member.lostLinks);
    return lines;
}

const auto* Find(const auto& entries, auto key, int userId) {
    const auto found = std::ranges::find(entries, userId, key);
    return found == entries.end() ? nullptr : &*found;
}

} // namespace

GameReport::GameReport(const GameStory& story)
    : board{.Game{.Id = story.game,
                  .ReportId = QUuid::createUuid(),
                  .ScenarioId = story.scenario,
                  .RoomType = int(story.roomType),
                  .RoomId = story.roomId,
                  .ArchiveState = "Archived",
                  .StartedUtc = story.started,
                  .EndedUtc = story.ended}} {
    const qint64 seconds = board.Game.Duration();
    for (const auto& [seat, member] : story.members.asKeyValueRange()) {
        if (!Seats::IsPlayer(seat)) {
            gods.append({member.userId, std::min(qint64(member.presentSeconds), seconds)});
            continue;
        }
        const Deeds deeds(story, seat);
        const QList<ScoreLine> lines = ScoreOf(story, member, deeds);
        int score = 0;
        for (const ScoreLine& line : lines)
            score += line.Subtotal;
        const bool hasWon = member.side == story.winner;
        board.Players.append({.UserId = member.userId,
                              .Name = member.name,
                              .AvatarId = member.avatar,
                              .Score = score,
                              .Winner = hasWon});
        if (member.isPerson)
            players.append({member.userId, score, member.side, hasWon, StatisticsOf(member, deeds, seconds), lines});
    }
    Rank();
}

void GameReport::Rank() {
    std::ranges::sort(board.Players, {},
                      [](const Results::ScoreRow& row) { return std::pair(-row.Score, row.UserId); });
    for (int rank = 1; Results::ScoreRow & row : board.Players)
        row.Rank = rank++;
}

const Results::PlayerResult* GameReport::PlayerOf(int userId) const {
    return Find(players, &Results::PlayerResult::UserId, userId);
}

const Results::GodResult* GameReport::GodOf(int userId) const {
    return Find(gods, &Results::GodResult::UserId, userId);
}

const GameVote* GameReport::VoteOf(int userId) const {
    return Find(votes, &GameVote::userId, userId);
}

QDateTime GameReport::VoteDeadline() const {
    return board.Game.EndedUtc.addSecs(VoteSeconds);
}

} // namespace Dravelin::Local
