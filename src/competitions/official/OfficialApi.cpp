#include "competitions/official/OfficialApi.h"

#include "core/Contract.h"

#include <QSet>

namespace Dravelin::Competitions {

namespace {

constexpr Contract Answers{.maxLength = 1024 * 1024, .maxDepth = 16};
constexpr int MostWinners = 2048;

/// Stands on every row.
struct Board {
    int CompetitionId = 0;
    int PeriodType = 0;
    QString PeriodKey;
    RECORD(CompetitionId, PeriodType, PeriodKey | UpTo(32))
};

QList<OfficialRank> ReadRanks(const QString& answer, int competition, int cursor, qsizetype most) {
    const Json rows = Answers.Parse(answer);
    Require(rows.is_array() && qsizetype(rows.size()) <= most, "Invalid official ranking.");
    QList<OfficialRank> ranks;
    QSet<int> users;
    for (int last = cursor; const Json& row : rows) {
        const auto board = Answers.ReadPart<Board>(row);
        Require(board.CompetitionId == competition && board.PeriodType == 0 && board.PeriodKey == "TOTAL",
                "The ranking is of another competition.");
        const auto rank = Answers.ReadPart<OfficialRank>(row);
        Require(!users.contains(rank.UserId) && rank.Rank > last, "Duplicate or unordered rank.");
        users.insert(rank.UserId);
        last = rank.Rank;
        ranks.append(rank);
    }
    return ranks;
}

} // namespace

OfficialApi::OfficialApi(const UserBackend& backend)
    : m_backend(backend, {"Cancelled", "InvalidResponse", "OfficialRankingUnavailable"}) {}

Task<ApiResult<QList<OfficialRank>>> OfficialApi::Rankings(int competition, int cursor, bool winners,
                                                           CancellationToken ct) const {
    const QString path =
        winners ? QString("competitive/%1/winners").arg(competition)
                : QString("competitive/%1/leaderboard/more?periodType=0&periodKey=TOTAL&lastRank=%2&pageSize=%3")
                      .arg(competition)
                      .arg(cursor)
                      .arg(PageSize);
    return m_backend.Read(path, ct, [=](const QString& answer) {
        return ReadRanks(answer, competition, cursor, winners ? MostWinners : PageSize);
    });
}

} // namespace Dravelin::Competitions
