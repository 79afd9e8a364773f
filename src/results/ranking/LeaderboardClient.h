#pragma once

#include "results/ranking/Boards.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Ranking {

/// Reads the leaderboards a page at a time. A page that is not the one asked for, or breaks its contract anywhere, is
/// refused whole. The message of a failure is the service's code, if it has given one.
class LeaderboardClient {
public:
    static constexpr int PageSize = 20;
    /// The code of a cursor whose board is no longer kept, and of a board that was never published.
    static constexpr auto SnapshotExpired = "SnapshotExpired";

    explicit LeaderboardClient(const UserBackend& backend);

    Task<ApiResult<BoardPage>> ReadAsync(BoardSelection selection, BoardCursor cursor, CancellationToken ct = {}) const;
    /// The official competitions that are running.
    Task<ApiResult<QList<BoardCompetition>>> CompetitionsAsync(CancellationToken ct = {}) const;
    /// A page of those that have ended, newest first, after the one with `lastId`; -1 asks for the first page.
    Task<ApiResult<QList<BoardCompetition>>> FinishedAsync(int lastId, CancellationToken ct = {}) const;

private:
    UserBackend m_backend;
};

using LeaderboardContext = ClientContext<LeaderboardClient, EndpointId::Main>;

} // namespace Dravelin::Ranking
