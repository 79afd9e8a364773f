#pragma once

#include "services/hub/ResultsClient.h"

namespace Dravelin::Competitions {

/// Asks the backend about public competitions, for the account that it was made with. `read` makes the result of the
/// data of an answer.
class CompetitionClient {
public:
    CompetitionClient(const UserBackend& backend, CancellationToken ended);

    template <class Reader>
    auto Get(const QString& path, Reader read, CancellationToken ct = {}) const {
        return m_backend.Read(path, std::move(ct), [=](const QString& answer) { return read(DataOf(answer)); });
    }
    template <class Reader>
    auto Post(const QString& path, const Json& body, Reader read, CancellationToken ct = {}) const {
        return m_backend.Change(path, std::make_optional(body), std::move(ct),
                                [=](const QString& answer) { return read(DataOf(answer)); });
    }

    /// The backend has not refused. It may have done what it was asked, and may be asked again as it was.
    static bool IsUnknown(const ApiError& error);

    /// Cancelled when the account's session ends.
    const CancellationToken& Ended() const { return m_ended; }

private:
    static Json DataOf(const QString& answer);

    UserBackend m_backend;
    CancellationToken m_ended;
};

/// The account, for judging and awards.
struct CompetitionContext : ResultsContext {
    explicit CompetitionContext(const AccountContext& account)
        : ResultsContext(account), Competitions(account.Backend(), account.Ended()) {}
    static std::optional<CompetitionContext> ReadCurrent() { return ReadFor<CompetitionContext>(EndpointId::Main); }

    CompetitionClient Competitions;
};

} // namespace Dravelin::Competitions
