#pragma once

#include "api/UserTransport.h"
#include "results/ranking/Boards.h"

namespace Dravelin::Ranking {

/// The backend refused to give a board.
struct LeaderboardFailure : std::runtime_error {
    static constexpr auto SnapshotExpired = "SnapshotExpired";

    explicit LeaderboardFailure(ApiError error, QString code = {})
        : std::runtime_error((code.isEmpty() ? error.Message : code).toStdString()), Error(std::move(error)),
          Code(std::move(code)) {}

    ApiError Error;
    /// The service's own; empty when it gave none.
    QString Code;
};

/// Reads the leaderboards a page at a time. A page that is not the one asked for, or breaks its contract anywhere, is
/// refused whole by a JsonError. A wrong selection or cursor throws std::invalid_argument, and nothing is sent.
class LeaderboardClient {
public:
    static constexpr int PageSize = 20;

    /// Throws without a transport.
    explicit LeaderboardClient(std::shared_ptr<IUserTransport> transport);

    Task<BoardPage> ReadAsync(BoardSelection selection, BoardCursor cursor, QString token,
                              CancellationToken ct = {}) const;
    /// The official competitions that are running.
    Task<QList<BoardCompetition>> CompetitionsAsync(QString token, CancellationToken ct = {}) const;
    /// A page of those that have ended, newest first, after the one with `lastId`; -1 asks for the first page.
    Task<QList<BoardCompetition>> FinishedAsync(int lastId, QString token, CancellationToken ct = {}) const;

private:
    std::shared_ptr<IUserTransport> m_transport;
};

} // namespace Dravelin::Ranking
