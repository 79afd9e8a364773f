#include "game/tools/PeersList.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "ui/Toast.h"

namespace Dravelin {
namespace {
/// Each row takes milliseconds to make, so a list without end would stop the window.
constexpr qsizetype MostRows = 200;
} // namespace

QML_COMPONENT(PeersList)
QML_COMPONENT(PeersItem)

void PeersList::OnCreated() {
    connect(NetworkManager::instance->roomEvents, &RoomEvents::peersListed, this, &PeersList::Bind);
}

void PeersList::ShowPeersConnectedPanel() {
    destroyChildren(rootPeersItem);
    emit requested();
    NetworkManager::instance->ShowPeersConnected();
}

void PeersList::Bind(const QList<RoomUser>& peers) {
    destroyChildren(rootPeersItem);
    for (const RoomUser& peer : peers | std::views::take(MostRows))
        if (auto* row = componentOf<PeersItem>(instantiate(templatePeersItem, rootPeersItem)))
            row->Bind(QString::number(qint64{peer.IdInRoom} + 1), peer.Username);
    emit answered();
}

void PeersItem::Bind(const QString& id, const QString& username) {
    setText(txtId, id);
    setText(txtUsername, username);
    Publish(isOwn, RoomPlayer::Is(username));
}

void PeersItem::Kick() {
    const QString username = textOf(txtUsername);
    if (username.isEmpty() || !NetworkManager::instance->SendToRoom(Message::CreateMessageUserBanned(username, 1)))
        return;
    Toast::Show("ارسال شد!");
    destroy(element());
}

} // namespace Dravelin
