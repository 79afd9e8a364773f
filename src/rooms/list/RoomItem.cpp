#include "rooms/list/RoomItem.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "rooms/common/RoomRules.h"
#include "shell/UIManager.h"
#include "ui/UiAccessRules.h"

namespace Dravelin {
namespace {

/// A press that began on one room must not end as a click on another.
void CancelPress(QQuickItem* button) {
    if (button)
        button->ungrabMouse();
}

} // namespace

QML_COMPONENT(RoomItem)

void RoomItem::BindUI(const RoomDetails& room) {
    if (room.roomIdentity != details.roomIdentity) {
        CancelPress(btnConnectToRoom);
        CancelPress(btnDelete);
    }
    details = room;
    Publish(roomId, room.id);
    Publish(isFull, room.CurUser >= room.MaxUser);

    // First, since the creator's name is cut to the space beside it.
    setShown(btnDelete, MayDelete());
    setRichText(txtRoomName, room.displayName);
    setRichText(txtCreatorName, room.CreatorDisplayname);
    setText(txtGameCount, QString::number(room.GameCount));
    setText(txtScore, QString::number(room.Score));
    setText(txtUserCount, QString("%1/%2").arg(room.MaxUser).arg(room.CurUser));
    BindScenarioImage(room.SenarioIndex);
    setText(txtSenario,
            RoomRules::ScenarioName(room.SenarioIndex, room.SenarioIndex == GameMode::Masson ? "سناریو شخصی" : ""));

    setShown(imgPublic, !room.IsPublic);
    setShown(imgBlueTick, room.BlueTick);
    setShown(imgAchivement,
             NetworkManager::instance->neighbours.management->CompetitionKindFor(room.roomIdentity) != u"friendly");
    setShown(btnConnectToRoom, room.phase == Phase::lobby);
    setShown(goPhase, room.phase != Phase::lobby);
}

bool RoomItem::MayDelete() const {
    return UiAccessRules::CanDeleteRoom(RoomPlayer::Access(), RoomPlayer::Username(), details.CreatorUsername);
}

void RoomItem::Connect() {
    NetworkManager::instance->SetBaseUI(UIManager::instance->panelCustomRoomLobbye);
    NetworkManager::instance->ConnectToRoom(details.gameType, details);
}

void RoomItem::Delete() {
    if (MayDelete())
        NetworkManager::instance->DeleteRoom(details.roomIdentity);
}

} // namespace Dravelin
