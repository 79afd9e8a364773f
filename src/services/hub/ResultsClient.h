#pragma once

#include "api/UserTransport.h"
#include "protocol/results/GameResults.h"

namespace Dravelin {

/// Asks the backend about finished games. An answer that breaks its contract is a failure of the kind Parse.
class ResultsClient {
public:
    /// Throws without a transport.
    explicit ResultsClient(std::shared_ptr<IUserTransport> transport);

    Task<ApiResult<Results::Scoreboard>> Board(QUuid game, QString token, CancellationToken ct = {}) const;
    Task<ApiResult<Results::PersonalResult>> Mine(QUuid game, int user, QString token, CancellationToken ct = {}) const;
    /// `cursor` is -1 for the newest page, else the `Next` of the page before; any other throws.
    Task<ApiResult<Results::HistoryPage>> History(qint64 cursor, QString token, CancellationToken ct = {}) const;

    /// Whether the user has voted on the game, and until when that can be done.
    Task<ApiResult<Results::RatingStatus>> Vote(QUuid game, QString token, CancellationToken ct = {}) const;
    /// Votes 1 to 5; another value, or no `request`, throws. The same `request` again counts once.
    Task<ApiResult<Results::RatingStatus>> Rate(QUuid game, QUuid request, int value, QString token,
                                                CancellationToken ct = {}) const;

private:
    std::shared_ptr<IUserTransport> m_transport;
};

} // namespace Dravelin
