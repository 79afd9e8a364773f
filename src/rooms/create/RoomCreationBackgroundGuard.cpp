#include "rooms/create/RoomCreationBackgroundGuard.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "rooms/backgrounds/RoomBackgroundPicker.h"
#include "rooms/create/CreatRoomManager.h"

namespace Dravelin {

QML_COMPONENT(RoomCreationBackgroundGuard)

bool RoomCreationBackgroundGuard::Enabled() {
    const ServerConnection* lobby = NetworkManager::instance->serverConnection;
    return lobby && lobby->ClientProfiles.Supported;
}

RoomCreationBackgroundGuard* RoomCreationBackgroundGuard::Ensure(CreatRoomManager* page) {
    auto* guard = page ? ensureComponent<RoomCreationBackgroundGuard>(page->element()) : nullptr;
    if (guard)
        guard->m_owner = page;
    return guard;
}

bool RoomCreationBackgroundGuard::CanCreate(CreatRoomManager* page) {
    return !Enabled() || (page && Ensure(page)->Allowed(page->CurentRoomIndex));
}

bool RoomCreationBackgroundGuard::Allowed(int background) const {
    return RoomBackgroundPicker::Allowed(background, RoomPlayer::Access(), Source->Owned());
}

void RoomCreationBackgroundGuard::Refresh() {
    const bool isLocked = m_owner && !CanCreate(m_owner);
    setShown(backgroundLock, isLocked);
    setShown(chairLock, isLocked);
}

void RoomCreationBackgroundGuard::OnFrame() {
    if (m_nextRefresh.Pass())
        Refresh();
}

} // namespace Dravelin
