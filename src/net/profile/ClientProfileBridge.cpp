#include "net/profile/ClientProfileBridge.h"

#include "account/CustomizationSessionCoordinator.h"
#include "core/storage/Preferences.h"
#include "net/NetworkManager.h"
#include "services/hub/ServiceHub.h"
#include "settings/GameState.h"

namespace Dravelin::ClientProfileBridge {
namespace {

QString PendingKey(const LoginData& account) {
    return QString("ClientProfile.PendingClan.v1.%1").arg(account.ID);
}

const LoginData* SignedInAccount() {
    const LoginData* account = GameState::instance ? GameState::instance->CashUserData.get() : nullptr;
    return account && account->ID > 0 ? account : nullptr;
}

bool OwnsSession(const LoginData& account) {
    const auto* coordinator = ServiceHub::Instance ? ServiceHub::Instance->Customization() : nullptr;
    const SessionPtr session = coordinator ? coordinator->Session() : nullptr;
    return session && !session->IsEnded() && session->UserId == account.ID && session->Token == account.Token;
}

} // namespace

void PrepareUser(RoomUser& user) {
    const RoomConnection* room = NetworkManager::instance ? NetworkManager::instance->roomConnection : nullptr;
    if (room && room->ClientProfiles.Supported)
        user.ClientProfile = room->ClientProfiles.Find(user);
}

void NotifyClanSnapshot(int clanId) {
    const LoginData* account = SignedInAccount();
    if (!account || account->ClanId == clanId || !OwnsSession(*account))
        return;
    Preferences::Device().Set(PendingKey(*account), true, Preferences::Plain);
    Preferences::Device().Save();
    if (const NetworkManager* network = NetworkManager::instance) {
        if (network->serverConnection)
            network->serverConnection->RefreshClientProfile();
        if (network->roomConnection)
            network->roomConnection->RefreshClientProfile();
    }
}

bool IsClanChangePending() {
    const LoginData* account = SignedInAccount();
    return account && Preferences::Device().Has(PendingKey(*account));
}

void ClearPendingClanChange() {
    if (const LoginData* account = SignedInAccount()) {
        Preferences::Device().Delete(PendingKey(*account));
        Preferences::Device().Save();
    }
}

} // namespace Dravelin::ClientProfileBridge
