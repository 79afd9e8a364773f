#pragma once

#include "services/hub/ResultsContext.h"

namespace Dravelin::Competitions {

/// A request that the backend or a room has refused, or has not answered.
struct CompetitionApiException : std::runtime_error {
    CompetitionApiException(const QString& code, qint64 status, bool unknown)
        : std::runtime_error(code.toStdString()), Code(code), Status(status), Unknown(unknown) {}

    /// Such as "PermissionDenied".
    QString Code;
    /// 0 when there was no answer.
    qint64 Status;
    /// It may have been carried out all the same, and may be sent again as it was.
    bool Unknown;
};

/// Asks the backend about public competitions, for the account that it was made with. A call gives the data of its
/// answer. It throws a CompetitionApiException when it fails, a JsonError when the answer breaks the contract, and
/// OperationCancelled once the account has signed out.
class CompetitionClient {
public:
    explicit CompetitionClient(const AccountContext& account)
        : CompetitionClient(account.Transport, account.Token, account.Ended()) {}
    CompetitionClient(std::shared_ptr<IUserTransport> transport, QString token, CancellationToken ended)
        : m_transport(std::move(transport)), m_token(std::move(token)), m_ended(std::move(ended)) {}

    Task<Json> Get(const QString& path, const CancellationToken& ct = {}) const;
    Task<Json> Post(const QString& path, const Json& body, const CancellationToken& ct = {}) const;

    /// Cancelled when the account's session ends.
    const CancellationToken& Ended() const { return m_ended; }

private:
    std::shared_ptr<IUserTransport> m_transport;
    QString m_token;
    CancellationToken m_ended;
};

/// The account, for judging and awards.
struct CompetitionContext : ResultsContext {
    explicit CompetitionContext(const AccountContext& account) : ResultsContext(account), Competitions(account) {}
    static std::optional<CompetitionContext> ReadCurrent() { return ReadFor<CompetitionContext>(EndpointId::Main); }

    CompetitionClient Competitions;
};

} // namespace Dravelin::Competitions
