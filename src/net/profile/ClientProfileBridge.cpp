#include "net/profile/ClientProfileBridge.h"

#include "account/CustomizationSessionCoordinator.h"
#include "core/storage/Preferences.h"
#include "net/NetworkManager.h"
#include "services/hub/ServiceHub.h"
#include "settings/AccountMark.h"

namespace Dravelin::ClientProfileBridge {
namespace {

QString PendingKey() {
    return QString("ClientProfile.PendingClan.v1.%1").arg(CachedAccount().ID);
}

} // namespace

void PrepareUser(RoomUser& user) {
    const RoomConnection* room = NetworkManager::instance ? NetworkManager::instance->roomConnection : nullptr;
    if (room && room->ClientProfiles.Supported)
        user.ClientProfile = room->ClientProfiles.Find(user);
}

void NotifyClanSnapshot(int clanId) {
    const SessionPtr session = CurrentAccountSession();
    const auto account = session ? AccountMark(session->UserId, session->Token).Find() : nullptr;
    if (!account || account->ClanId == clanId)
        return;
    Preferences::Device().Set(PendingKey(), true, Preferences::Plain);
    Preferences::Device().Save();
    if (const NetworkManager* network = NetworkManager::instance) {
        if (network->serverConnection)
            network->serverConnection->RefreshClientProfile();
        if (network->roomConnection)
            network->roomConnection->RefreshClientProfile();
    }
}

bool IsClanChangePending() {
    return Preferences::Device().Has(PendingKey());
}

void ClearPendingClanChange() {
    Preferences::Device().Delete(PendingKey());
    Preferences::Device().Save();
}

} // namespace Dravelin::ClientProfileBridge
