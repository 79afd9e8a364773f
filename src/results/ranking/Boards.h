#pragma once

#include <QDateTime>
#include <QList>
#include <QString>

#include <optional>

namespace Dravelin::Ranking {

enum class BoardKind { Players, Hosts, Official, Public };

/// Which board is shown. Only official boards have a competition with its periods, and only public ones a kind.
struct BoardSelection {
    BoardKind Kind = BoardKind::Players;
    int CompetitionId = 0;
    int PeriodType = 0;
    QString PeriodKey = "TOTAL";
    /// "organizers", "recipients" or "satisfaction".
    QString PublicKind = "organizers";
    /// "all", "7d" or "30d".
    QString PublicPeriod = "all";

    bool ShowsSatisfaction() const { return Kind == BoardKind::Public && PublicKind == "satisfaction"; }
    bool RanksClans() const { return Kind == BoardKind::Public && PublicKind != "recipients"; }
};

/// What a page begins after. A new one stands for the top of the board.
struct BoardCursor {
    qint64 Rank = -1;
    /// The place of the last row of the hosts' board.
    std::optional<int> HostMinutes;
    std::optional<int> HostGames;
    std::optional<int> HostUserId;
    /// The server's own mark of a public board's place; it holds for one snapshot.
    std::optional<QString> PublicToken;
    std::optional<QString> Snapshot;
};

struct BoardEntry {
    enum Type { User, Clan };

    qint64 Rank = 0;
    /// Minutes for a host.
    qint64 Score = 0;
    qint64 Games = 0;
    int EntityId = 0;
    int EntityType = User;
    std::optional<int> Avatar;
    std::optional<int> ClanAvatar;
    QString Name;
    /// These two are for the satisfaction board alone.
    qint64 RatingCount = 0;
    double RatingAverage = 0;

    /// Empty when there is no picture.
    QString ArtworkKey() const;
    /// Tells the player or clan from all others, on every page.
    QString Identity() const;
};

struct BoardPage {
    QList<BoardEntry> Items;
    BoardCursor Next;
    bool HasMore = false;
    /// When a public board was published.
    std::optional<QDateTime> AsOf;
};

struct BoardPeriod {
    int Type = 0;
    QString Key;
    QString Title;
};

struct BoardCompetition {
    static constexpr int Finished = 3;

    int Id = 0;
    int Status = 0;
    QString Title;
    /// Never empty.
    QList<BoardPeriod> Periods;
};

} // namespace Dravelin::Ranking
