#pragma once

#include "api/UserTransport.h"
#include "clans/client/ClanOperation.h"
#include "protocol/records/Clan.h"
#include "protocol/records/ClanFeatures.h"

namespace Dravelin::Clans {

/// The newer clan service, in the name of the user whose token each call takes. No request is sent twice.
///
/// A failure's message is the service's code for it, or one of those here. A change whose outcome is not known has
/// `OperationMayHaveCompleted`. Only wrong ids and operations throw, as std::invalid_argument, before anything is sent.
class ClanClient {
public:
    static constexpr auto Unavailable = "CLAN_UNAVAILABLE";
    static constexpr auto Cancelled = "CLAN_CANCELLED";
    static constexpr auto InvalidResponse = "INVALID_CLAN_RESPONSE";

    /// Throws without a transport.
    explicit ClanClient(std::shared_ptr<IUserTransport> transport);

    Task<ApiResult<Clan>> Summary(int clan, QString token, CancellationToken ct = {}) const;
    Task<ApiResult<ClanStats>> Stats(int clan, QString token, CancellationToken ct = {}) const;
    /// The page that `cursor` leads to, or the first.
    Task<ApiResult<ClanMembersPage>> Members(int clan, ClanMemberSort sort, std::optional<QString> cursor,
                                             QString token, CancellationToken ct = {}) const;
    /// The achievements come all at once. `Overview` is no page.
    Task<ApiResult<QList<ClanRow>>> Page(int clan, ClanSection section, ClanPageQuery query, QString token,
                                         CancellationToken ct = {}) const;
    Task<ApiResult<ClanEligibility>> Eligibility(int clan, int user, QString token, CancellationToken ct = {}) const;
    /// From the older service.
    Task<ApiResult<QList<tblClansAchivements>>> Badges(int clan, QString token, CancellationToken ct = {}) const;

    /// Gives the title as it was stored.
    Task<ApiResult<QString>> Responsibility(int clan, int membership, int user, QString value, QString token,
                                            CancellationToken ct = {}) const;
    /// Gives the gems that came into the treasury. Waits for its `GemTurn`.
    Task<ApiResult<qint64>> Claim(int clan, int achievement, QString token, CancellationToken ct = {}) const;
    /// Gives the member another rank, or without one removes it. The service's code is the value; 1 accepts.
    Task<ApiResult<int>> ChangeMembership(int clan, int user, std::optional<int> rank, QString token,
                                          CancellationToken ct = {}) const;
    /// Carries out the operation, or with `receiptOnly` reads what became of it. Gives the receipt. Only a
    /// `ClanEconomySession` calls it, which writes the operation down first. Waits for its `GemTurn`.
    Task<ApiResult<Json>> Operation(ClanOperation operation, int actor, QString token, CancellationToken ct = {},
                                    bool receiptOnly = false) const;

private:
    std::shared_ptr<IUserTransport> m_transport;
};

} // namespace Dravelin::Clans
