#pragma once

#include "protocol/results/GameResults.h"
#include "services/hub/AccountContext.h"

namespace Dravelin {

/// Asks the backend about finished games. An answer that breaks its contract is a failure of the kind Parse.
class ResultsClient {
public:
    explicit ResultsClient(const UserBackend& backend);

    Task<ApiResult<Results::Scoreboard>> Board(QUuid game, CancellationToken ct = {}) const;
    Task<ApiResult<Results::PersonalResult>> Mine(QUuid game, int user, CancellationToken ct = {}) const;
    /// `cursor` is -1 for the newest page, else the `Next` of the page before.
    Task<ApiResult<Results::HistoryPage>> History(qint64 cursor, CancellationToken ct = {}) const;

    /// Whether the user has voted on the game, and until when that can be done.
    Task<ApiResult<Results::RatingStatus>> Vote(QUuid game, CancellationToken ct = {}) const;
    /// Votes 1 to 5. The same `request` again counts once.
    Task<ApiResult<Results::RatingStatus>> Rate(QUuid game, QUuid request, int value, CancellationToken ct = {}) const;

private:
    UserBackend m_backend;
};

using ResultsContext = ClientContext<ResultsClient, EndpointId::Main>;

} // namespace Dravelin
