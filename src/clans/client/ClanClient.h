#pragma once

#include "api/UserBackend.h"
#include "clans/client/ClanOperation.h"
#include "protocol/records/Clan.h"
#include "protocol/records/ClanFeatures.h"

namespace Dravelin::Clans {

/// The newer clan service. A failure's message is the service's code for it, or one of those here. Only wrong ids and
/// operations throw, as std::invalid_argument, before anything is sent.
class ClanClient {
public:
    static constexpr auto Unavailable = "CLAN_UNAVAILABLE";
    static constexpr auto Cancelled = "CLAN_CANCELLED";
    static constexpr auto InvalidResponse = "INVALID_CLAN_RESPONSE";

    explicit ClanClient(const UserBackend& backend);

    Task<ApiResult<Clan>> Summary(int clan, CancellationToken ct = {}) const;
    Task<ApiResult<ClanStats>> Stats(int clan, CancellationToken ct = {}) const;
    /// The page that `cursor` leads to, or the first.
    Task<ApiResult<ClanMembersPage>> Members(int clan, ClanMemberSort sort, std::optional<QString> cursor,
                                             CancellationToken ct = {}) const;
    /// The achievements come all at once. `Overview` is no page.
    Task<ApiResult<QList<ClanRow>>> Page(int clan, ClanSection section, ClanPageQuery query,
                                         CancellationToken ct = {}) const;
    Task<ApiResult<ClanEligibility>> Eligibility(int clan, int user, CancellationToken ct = {}) const;
    /// The clan's badges, from the older service.
    Task<ApiResult<QList<tblClansAchivements>>> Badges(int clan, CancellationToken ct = {}) const;

    /// Gives the title as it was stored.
    Task<ApiResult<QString>> Responsibility(int clan, int membership, int user, QString value,
                                            CancellationToken ct = {}) const;
    /// Gives the gems that came into the treasury. Waits for its `GemTurn`.
    Task<ApiResult<qint64>> Claim(int clan, int achievement, CancellationToken ct = {}) const;
    /// Gives the member another rank, or without one removes it. The service's code is the value; 1 accepts.
    Task<ApiResult<int>> ChangeMembership(int clan, int user, std::optional<int> rank, CancellationToken ct = {}) const;
    /// Carries out the operation and gives its receipt. Only a `ClanEconomySession` calls it, which writes the
    /// operation down first. Waits for its `GemTurn`.
    Task<ApiResult<Json>> Operation(ClanOperation operation, int actor, CancellationToken ct = {}) const;
    /// Reads what became of an operation.
    Task<ApiResult<Json>> Receipt(ClanOperation operation, int actor, CancellationToken ct = {}) const;

private:
    UserBackend m_backend;
};

} // namespace Dravelin::Clans
