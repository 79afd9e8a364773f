#include "net/RoomPlayer.h"

#include "net/NetworkManager.h"
#include "settings/GameState.h"

namespace Dravelin::RoomPlayer {

namespace {
const LoginData* Account() {
    return GameState::instance->CashUserData.get();
}

bool IsAmong(const QList<RoomUser>& members) {
    return std::ranges::any_of(members, Is, &RoomUser::Username);
}
} // namespace

QString Username() {
    return Account() ? Account()->Username : QString();
}

int Access() {
    return Account() ? Account()->AccType : 0;
}

bool IsStaff() {
    return AccessType::IsStaff(Access());
}

bool Is(const QString& username) {
    return !username.isEmpty() && username.compare(Username(), Qt::CaseInsensitive) == 0;
}

bool IsCreator() {
    const RoomConnection* room = NetworkManager::instance->roomConnection;
    return room && Is(room->roomDetail.CreatorUsername);
}

bool IsModerator() {
    return IsAmong(NetworkManager::instance->gods);
}

bool IsSeated() {
    return IsAmong(NetworkManager::instance->users);
}

} // namespace Dravelin::RoomPlayer
