#pragma once

#include "clans/client/ClanEconomySession.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Clans {

/// The account on the Clan role.
struct ClanContext : AccountContext {
    explicit ClanContext(const AccountContext& account) : AccountContext(account), Client(account.Backend()) {}
    static std::optional<ClanContext> ReadCurrent() { return ReadFor<ClanContext>(EndpointId::Clan); }

    /// Staff may change the members of any clan.
    bool LegacyModerator() const;
    /// Throws when the account's journal is damaged; then everything but rewards still works.
    std::shared_ptr<ClanEconomySession> OpenEconomy() const;
    Task<bool> RefreshOwn(CancellationToken ct) const { return RefreshProfile(ct); }

    ClanClient Client;
};

} // namespace Dravelin::Clans
