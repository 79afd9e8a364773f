#include "clans/client/ClanContext.h"

#include "core/Files.h"
#include "protocol/AccessType.h"

namespace Dravelin::Clans {

bool ClanContext::LegacyModerator() const {
    return IsCurrent() && CachedAccount().AccType >= AccessType::GameManager;
}

std::shared_ptr<ClanEconomySession> ClanContext::OpenEconomy() const {
    const ClanOperationJournal journal(DataFolder() + "/ClanOperations", Session->Realm, UserId);
    return std::make_shared<ClanEconomySession>(Client, journal, UserId);
}

} // namespace Dravelin::Clans
