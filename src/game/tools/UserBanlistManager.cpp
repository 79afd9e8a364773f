#include "game/tools/UserBanlistManager.h"

#include "net/NetworkManager.h"

namespace Dravelin {
namespace {
/// Over all answers, which add to one another: a flood of them must not grow the list without end.
constexpr qsizetype MostRows = 200;
} // namespace

QML_COMPONENT(UserBanlistManager)
QML_COMPONENT(BanListItem)

void UserBanlistManager::OnCreated() {
    connect(NetworkManager::instance->roomEvents, &RoomEvents::banListReceived, this, &UserBanlistManager::Bind);
}

void UserBanlistManager::Request() {
    destroyChildren(root);
    emit requested();
    if (NetworkManager::instance->IsRoomLinkUp())
        NetworkManager::instance->SendToRoom(Message::CreateMessageUserBannedList());
}

void UserBanlistManager::Bind(const QStringList& usernames) {
    const qsizetype freeRows = MostRows - root->childItems().size();
    for (const QString& username : usernames | std::views::take(freeRows))
        if (auto* row = componentOf<BanListItem>(instantiate(templateBanlItem, root)))
            row->Bind(username);
    emit answered();
}

void BanListItem::Bind(const QString& name) {
    username = name;
    setText(txtUsername, name);
}

void BanListItem::RemoveFromBan() {
    if (!username.isEmpty() && NetworkManager::instance->SendToRoom(Message::CreateMessageUserBanned(username, 0)))
        destroy(element());
}

} // namespace Dravelin
