#include "results/ranking/LeaderboardClient.h"

#include "core/Contract.h"

#include <QSet>
#include <QUrl>

namespace Dravelin::Ranking {

QString BoardEntry::ArtworkKey() const {
    if (EntityType == Clan)
        return ClanAvatar ? QString("clan/avatar/%1").arg(*ClanAvatar) : QString();
    return Avatar ? QString("avatar/%1").arg(*Avatar) : QString();
}

QString BoardEntry::Identity() const {
    return QString("%1:%2").arg(EntityType).arg(EntityId);
}

namespace {

constexpr Contract Answers{.maxLength = 2 * 1024 * 1024, .maxDepth = 20};

constexpr int PeriodTypes = 6;
constexpr UpTo FullPage(LeaderboardClient::PageSize);
constexpr UpTo NameLength(1000);
constexpr UpTo KeyLength(64);
constexpr UpTo TitleLength(500);

// The rows of the four kinds of board.

struct PlayerRow {
    std::optional<QString> displayName;
    int userId = 0;
    int avatar = 0;
    qint64 totalScore = 0;
    qint64 gamesCount = 0;
    qint64 rank = 0;
    RECORD(displayName | NameLength, userId | AtLeast(1), avatar, totalScore, gamesCount | AtLeast(0),
           rank | AtLeast(1))
};

/// Stands on each row of an official board, too.
struct OfficialMark {
    int competitionId = 0;
    int periodType = 0;
    QString periodKey;
    RECORD(competitionId | AtLeast(1), periodType | AtLeast(0), periodKey | KeyLength)
};

struct HostRow {
    std::optional<QString> displayName;
    int userId = 0;
    int avatar = 0;
    int playTimeGod = 0;
    int godCount = 0;
    RECORD(displayName | NameLength, userId | AtLeast(1), avatar, playTimeGod | AtLeast(0), godCount | AtLeast(0))
};

struct PublicRow {
    std::optional<QString> displayName;
    int entityType = 0;
    int entityId = 0;
    qint64 rank = 0;
    qint64 completedPublicGames = 0;
    qint64 rankingValue = 0;
    RECORD(displayName | NameLength, entityType | Within(BoardEntry::User, BoardEntry::Clan), entityId | AtLeast(1),
           rank | AtLeast(1), completedPublicGames | AtLeast(0), rankingValue | AtLeast(0))
};

struct Rating {
    qint64 ratingCount = 0;
    double ratingAverage = 0;
    RECORD(ratingCount | AtLeast(0), ratingAverage | Within(0, 5))
};

// What surrounds them.

struct HostPage {
    QList<HostRow> items;
    bool hasMore = false;
    RECORD(items | FullPage, hasMore)
};

/// Only of a page that is followed by another.
struct NextHost {
    int nextPlayTimeGod = 0;
    int nextGodCount = 0;
    int nextUserId = 0;
    RECORD(nextPlayTimeGod | AtLeast(0), nextGodCount | AtLeast(0), nextUserId | AtLeast(1))
};

struct PublicPage {
    QString kind;
    QString period;
    QString snapshotId;
    QDateTime asOfUtc;
    bool hasMore = false;
    std::optional<QString> nextCursor;
    std::optional<QList<Json>> items;
    RECORD(kind | UpTo(16), period | UpTo(3), snapshotId | UpTo(100), asOfUtc | KeyLength, hasMore,
           nextCursor | UpTo(1024), items | FullPage)
};

struct Period {
    int periodType = 0;
    QString periodKey;
    QString title;
    RECORD(periodType | Within(0, PeriodTypes - 1), periodKey | KeyLength, title | UpTo(100))
};

struct RunningCompetition {
    int competitionId = 0;
    QString title;
    int status = 0;
    QList<Period> leaderboards;
    RECORD(competitionId | AtLeast(1), title | TitleLength, status | Within(1, BoardCompetition::Finished - 1),
           leaderboards | UpTo(PeriodTypes) | Filled() |
               Distinct([](const Period& period) { return std::pair(period.periodType, period.periodKey); }))
};

struct RunningCompetitions {
    QList<Json> items;
    RECORD(items | UpTo(5000))
};

struct FinishedCompetition {
    int id = 0;
    QString title;
    int status = 0;
    RECORD(id | AtLeast(1), title | TitleLength,
           status | Within(BoardCompetition::Finished, BoardCompetition::Finished))
};

bool IsBlank(const QString& text) {
    return text.trimmed().isEmpty();
}

QString Encoded(const QString& text) {
    return QString::fromLatin1(QUrl::toPercentEncoding(text));
}

// A wrong selection or cursor has an empty path.

QString HostPath(const BoardCursor& cursor) {
    const int fields = cursor.HostMinutes.has_value() + cursor.HostGames.has_value() + cursor.HostUserId.has_value();
    const QString path = QString("services/GetGodLeaderboard?pageSize=%1").arg(LeaderboardClient::PageSize);
    if (fields == 0)
        return path;
    if (fields != 3 || cursor.HostMinutes < 0 || cursor.HostGames < 0 || cursor.HostUserId < 1)
        return {};
    return path + QString("&lastPlayTimeGod=%1&lastGodCount=%2&lastUserId=%3")
                      .arg(*cursor.HostMinutes)
                      .arg(*cursor.HostGames)
                      .arg(*cursor.HostUserId);
}

QString OfficialPath(const BoardSelection& selection, const BoardCursor& cursor) {
    if (selection.CompetitionId < 1 || selection.PeriodType < 0 || selection.PeriodType >= PeriodTypes ||
        IsBlank(selection.PeriodKey) || selection.PeriodKey.size() > 64)
        return {};
    return QString("competitive/%1/leaderboard/more?periodType=%2&periodKey=")
               .arg(selection.CompetitionId)
               .arg(selection.PeriodType) +
           Encoded(selection.PeriodKey) +
           QString("&lastRank=%1&pageSize=%2").arg(cursor.Rank).arg(LeaderboardClient::PageSize);
}

QString PublicPath(const BoardSelection& selection, const BoardCursor& cursor) {
    if (!QStringList({"organizers", "recipients", "satisfaction"}).contains(selection.PublicKind) ||
        !QStringList({"all", "7d", "30d"}).contains(selection.PublicPeriod) ||
        (cursor.PublicToken && (IsBlank(*cursor.PublicToken) || cursor.PublicToken->size() > 1024)))
        return {};
    return QString("public-competitions/leaderboards/%1?period=%2&count=%3")
               .arg(selection.PublicKind, selection.PublicPeriod)
               .arg(LeaderboardClient::PageSize) +
           (cursor.PublicToken ? "&cursor=" + Encoded(*cursor.PublicToken) : QString());
}

QString Path(const BoardSelection& selection, const BoardCursor& cursor) {
    if (cursor.Rank < -1)
        return {};
    switch (selection.Kind) {
    case BoardKind::Players:
        return QString("competitive/alltime/more?lastRank=%1&pageSize=%2")
            .arg(cursor.Rank)
            .arg(LeaderboardClient::PageSize);
    case BoardKind::Hosts: return HostPath(cursor);
    case BoardKind::Official: return OfficialPath(selection, cursor);
    case BoardKind::Public: return PublicPath(selection, cursor);
    }
    return {};
}

/// The service's code in the body of a refusal.
QString CodeIn(const QString& body) {
    try {
        return Answers.Member<std::optional<QString>>(Answers.Parse(body), "code", UpTo(100)).value_or(QString());
    } catch (const JsonError&) {
        return {};
    }
}

/// The rows of one page on their way into it, each strictly after the one before.
class PageRows {
public:
    PageRows(BoardPage& page, const BoardCursor& cursor) : m_page(page), m_last(cursor.Rank) {}

    qint64 NextRank() const { return std::max<qint64>(m_last, 0) + 1; }

    void Add(BoardEntry entry, const std::optional<QString>& name) {
        if (name && !IsBlank(*name))
            entry.Name = *name;
        else
            entry.Name = QString(entry.EntityType == BoardEntry::Clan ? "%1" : "کاربر %1").arg(entry.EntityId);
        Require(!m_known.contains(entry.Identity()) && entry.Rank > m_last, "Duplicate or unordered rank.");
        m_known.insert(entry.Identity());
        m_last = m_page.Next.Rank = entry.Rank;
        m_page.Items.append(std::move(entry));
    }

private:
    BoardPage& m_page;
    QSet<QString> m_known;
    qint64 m_last;
};

void ReadRanked(const Json& answer, const BoardSelection& selection, BoardPage& page, PageRows rows) {
    Require(answer.is_array() && answer.size() <= LeaderboardClient::PageSize, "Invalid rank page.");
    for (const Json& part : answer) {
        const auto row = Answers.ReadPart<PlayerRow>(part);
        if (selection.Kind == BoardKind::Official) {
            const auto mark = Answers.ReadPart<OfficialMark>(part);
            Require(mark.competitionId == selection.CompetitionId && mark.periodType == selection.PeriodType &&
                        mark.periodKey == selection.PeriodKey,
                    "Official selection changed.");
        }
        rows.Add({.Rank = row.rank,
                  .Score = row.totalScore,
                  .Games = row.gamesCount,
                  .EntityId = row.userId,
                  .Avatar = row.avatar},
                 row.displayName);
    }
    // The board of all players may give short pages before its end.
    page.HasMore =
        selection.Kind == BoardKind::Official ? answer.size() == LeaderboardClient::PageSize : !answer.empty();
}

void ReadHosts(const Json& answer, const BoardCursor& cursor, BoardPage& page, PageRows rows) {
    const auto hosts = Answers.ReadPart<HostPage>(answer);
    // Most minutes first, then most games, then the lowest id.
    const auto place = [](qint64 minutes, qint64 games, int userId) { return std::tuple(-minutes, -games, userId); };
    constexpr int most = std::numeric_limits<int>::max();
    auto last =
        place(cursor.HostMinutes.value_or(most), cursor.HostGames.value_or(most), cursor.HostUserId.value_or(0));
    for (const HostRow& row : hosts.items) {
        const auto next = place(row.playTimeGod, row.godCount, row.userId);
        Require(next > last, "Host cursor did not advance.");
        last = next;
        rows.Add({.Rank = rows.NextRank(),
                  .Score = row.playTimeGod,
                  .Games = row.godCount,
                  .EntityId = row.userId,
                  .Avatar = row.avatar},
                 row.displayName);
    }
    page.HasMore = hosts.hasMore;
    if (!hosts.hasMore)
        return;
    const auto next = Answers.ReadPart<NextHost>(answer);
    Require(place(next.nextPlayTimeGod, next.nextGodCount, next.nextUserId) == last,
            "Host continuation does not match its last row.");
    page.Next.HostMinutes = next.nextPlayTimeGod;
    page.Next.HostGames = next.nextGodCount;
    page.Next.HostUserId = next.nextUserId;
}

void ReadPublic(const Json& answer, const BoardSelection& selection, const BoardCursor& cursor, BoardPage& page,
                PageRows rows) {
    if (!Answers.Member<bool>(answer, "success"))
        throw ServiceFailure({ApiErrorKind::Rejected, Answers.Member<QString>(answer, "code", UpTo(100))});
    const auto data = Answers.Member<PublicPage>(answer, "data");
    Require(data.kind == selection.PublicKind && data.period == selection.PublicPeriod, "Public selection changed.");
    Require(!IsBlank(data.snapshotId) && data.snapshotId == cursor.Snapshot.value_or(data.snapshotId),
            "Public snapshot changed.");
    Require(data.hasMore ? !IsBlank(data.nextCursor.value_or(QString())) && data.nextCursor != cursor.PublicToken
                         : !data.nextCursor,
            "Invalid public continuation.");
    Require(data.items || !data.hasMore, "The page has no rows, but another after it.");

    for (const Json& part : data.items.value_or(QList<Json>())) {
        const auto row = Answers.ReadPart<PublicRow>(part);
        Require(row.entityType == BoardEntry::User || selection.RanksClans(), "Invalid identity kind.");
        BoardEntry entry{.Rank = row.rank,
                         .Score = row.rankingValue,
                         .Games = row.completedPublicGames,
                         .EntityId = row.entityId,
                         .EntityType = row.entityType};
        if (row.entityType == BoardEntry::User)
            entry.Avatar = Answers.Member<std::optional<int>>(part, "avatar");
        else if (const auto avatar = Answers.Member<std::optional<int>>(part, "clanAvatar"))
            entry.ClanAvatar = *avatar < 0 ? 1 : *avatar;
        if (selection.ShowsSatisfaction()) {
            const auto rating = Answers.ReadPart<Rating>(part);
            entry.RatingCount = rating.ratingCount;
            entry.RatingAverage = rating.ratingAverage;
        }
        rows.Add(std::move(entry), row.displayName);
    }
    page.HasMore = data.hasMore;
    page.AsOf = data.asOfUtc;
    page.Next.PublicToken = data.nextCursor;
    page.Next.Snapshot = data.snapshotId;
}

BoardPage ReadBoard(const Json& answer, const BoardSelection& selection, const BoardCursor& cursor) {
    BoardPage page;
    page.Next.Rank = cursor.Rank;
    if (selection.Kind == BoardKind::Hosts)
        ReadHosts(answer, cursor, page, {page, cursor});
    else if (selection.Kind == BoardKind::Public)
        ReadPublic(answer, selection, cursor, page, {page, cursor});
    else
        ReadRanked(answer, selection, page, {page, cursor});
    Require(!page.Items.isEmpty() || !page.HasMore, "Empty continuation page.");
    return page;
}

QList<BoardCompetition> ReadRunning(const QString& answer) {
    QList<BoardCompetition> competitions;
    QSet<int> known;
    for (const Json& part : Answers.Read<RunningCompetitions>(answer).items) {
        if (Answers.Member<bool>(part, "isAllTime"))
            continue;
        const auto row = Answers.ReadPart<RunningCompetition>(part);
        Require(!known.contains(row.competitionId), "Invalid active competition.");
        known.insert(row.competitionId);
        BoardCompetition competition{row.competitionId, row.status, row.title, {}};
        for (const Period& period : row.leaderboards) {
            Require(!IsBlank(period.periodKey), "Invalid official period.");
            competition.Periods.append({period.periodType, period.periodKey, period.title});
        }
        competitions.append(competition);
    }
    return competitions;
}

QList<BoardCompetition> ReadFinished(const Json& answer, int lastId) {
    Require(answer.is_array() && answer.size() <= LeaderboardClient::PageSize, "Invalid archive page.");
    QList<BoardCompetition> competitions;
    qint64 last = lastId == -1 ? std::numeric_limits<qint64>::max() : lastId;
    for (const Json& part : answer) {
        const auto row = Answers.ReadPart<FinishedCompetition>(part);
        Require(row.id < last, "Invalid archive ordering.");
        last = row.id;
        competitions.append({row.id, row.status, row.title, {{0, "TOTAL", "مجموع رویداد"}}});
    }
    return competitions;
}

} // namespace

LeaderboardClient::LeaderboardClient(const UserBackend& backend)
    : m_backend(backend, {"Cancelled", "InvalidResponse", nullptr, CodeIn}) {}

Task<ApiResult<BoardPage>> LeaderboardClient::ReadAsync(BoardSelection selection, BoardCursor cursor,
                                                        CancellationToken ct) const {
    const QString path = Path(selection, cursor);
    if (path.isEmpty())
        return RefuseCall<BoardPage>("Invalid selection or cursor.");
    return m_backend.Read(path, ct,
                          [=](const QString& answer) { return ReadBoard(Answers.Parse(answer), selection, cursor); });
}

Task<ApiResult<QList<BoardCompetition>>> LeaderboardClient::CompetitionsAsync(CancellationToken ct) const {
    return m_backend.Read("competitive/leaderboards", ct, ReadRunning);
}

Task<ApiResult<QList<BoardCompetition>>> LeaderboardClient::FinishedAsync(int lastId, CancellationToken ct) const {
    if (lastId != -1 && lastId < 1)
        return RefuseCall<QList<BoardCompetition>>("Invalid archive cursor.");
    return m_backend.Read(QString("competitive/finished/more?lastId=%1&pageSize=%2").arg(lastId).arg(PageSize), ct,
                          [=](const QString& answer) { return ReadFinished(Answers.Parse(answer), lastId); });
}

} // namespace Dravelin::Ranking
