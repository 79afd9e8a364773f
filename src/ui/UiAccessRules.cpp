#include "ui/UiAccessRules.h"

#include "ui/Toast.h"

namespace Dravelin {

void UiAccessRules::SetPresenceSource(QObject* owner, std::function<Presence()> source) {
    m_sourceOwner = owner;
    m_source = std::move(source);
}

bool UiAccessRules::CanDeleteRoom(int access, const QString& actor, const QString& creator) {
    return access > 1 || (!actor.isEmpty() && actor.compare(creator, Qt::CaseInsensitive) == 0);
}

bool UiAccessRules::PrivateChatBlocked() {
    constexpr int seats = 16;
    const Presence presence = m_sourceOwner ? m_source() : Presence{};
    const int id = presence.idInRoom.value_or(-1);
    return presence.inRunningGame && !presence.viewer && id >= 0 && id < seats;
}

bool UiAccessRules::CheckPrivateChat() {
    if (!PrivateChatBlocked())
        return true;
    Toast::Show("چت خصوصی در زمان بازی غیرفعال است.");
    return false;
}

} // namespace Dravelin
