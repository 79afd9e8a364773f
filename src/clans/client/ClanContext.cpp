#include "clans/client/ClanContext.h"

#include "core/Files.h"
#include "protocol/AccessType.h"
#include "results/achievements/AchievementContext.h"

namespace Dravelin::Clans {

bool ClanContext::LegacyModerator() const {
    return IsCurrent() && CachedAccount().AccType >= AccessType::GameManager;
}

std::shared_ptr<ClanEconomySession> ClanContext::OpenEconomy() const {
    const ClanOperationJournal journal(DataFolder() + "/ClanOperations", Session->Realm, UserId);
    return std::make_shared<ClanEconomySession>(Client, journal, UserId);
}

Task<bool> ClanContext::RefreshOwn(CancellationToken ct) const {
    const auto personal = Achievements::AchievementContext::ReadCurrent();
    if (!IsCurrent() || !personal)
        co_return false;
    co_return co_await personal->RefreshProfile(ct);
}

} // namespace Dravelin::Clans
