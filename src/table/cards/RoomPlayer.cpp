#include "table/cards/RoomPlayer.h"

#include "net/NetworkManager.h"
#include "settings/GameState.h"

namespace Dravelin::RoomPlayer {

namespace {
const LoginData* Account() {
    return GameState::instance ? GameState::instance->CashUserData.get() : nullptr;
}

bool IsAmong(const QList<RoomUser>& members) {
    return std::ranges::any_of(members, Is, &RoomUser::Username);
}
} // namespace

QString Username() {
    return Account() ? Account()->Username : QString();
}

int AccessType() {
    return Account() ? Account()->AccType : 0;
}

bool Is(const QString& username) {
    return !username.isEmpty() && username.compare(Username(), Qt::CaseInsensitive) == 0;
}

bool IsCreator() {
    const NetworkManager* network = NetworkManager::instance;
    return network && network->roomConnection && Is(network->roomConnection->roomDetail.CreatorUsername);
}

bool IsModerator() {
    return NetworkManager::instance && IsAmong(NetworkManager::instance->gods);
}

bool IsSeated() {
    return NetworkManager::instance && IsAmong(NetworkManager::instance->users);
}

} // namespace Dravelin::RoomPlayer
