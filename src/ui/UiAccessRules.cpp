#include "ui/UiAccessRules.h"

#include "ui/Toast.h"

namespace Dravelin {

bool UiAccessRules::CanDeleteRoom(int access, const QString& actor, const QString& creator) {
    return access > 1 || (!actor.isEmpty() && actor.compare(creator, Qt::CaseInsensitive) == 0);
}

bool UiAccessRules::PrivateChatBlocked() {
    constexpr int seats = 16;
    const RoomPresence present = presence();
    const int id = present.idInRoom.value_or(-1);
    return present.inRunningGame && !present.viewer && id >= 0 && id < seats;
}

bool UiAccessRules::CheckPrivateChat() {
    if (!PrivateChatBlocked())
        return true;
    Toast::Show("چت خصوصی در زمان بازی غیرفعال است.");
    return false;
}

} // namespace Dravelin
