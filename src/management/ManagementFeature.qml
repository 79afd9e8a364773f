import QtQuick
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Management
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    anchors.fill: parent

    Page { layer: Page.OverRoom; closedBy: 0 }
    RoomManagementClientBridge { id: room; publicNotice: notice.view }
    ManagementMenus { id: menus; bridge: room; dialog: dialog.controller; backgroundPicker: backgrounds.picker }

    Entry {
        place: root.places.roomListTools
        content: IconButton { objectName: "sortRooms"; iconName: "sort"; filled: true; enabled: room.hasDirectory; onClicked: menus.ShowSort() }
    }
    Entry {
        place: root.places.lobbyMenu
        content: ActionTile { objectName: "lobbyControls"; text: "تنظیمات لابی"; iconName: "tune"; visible: room.hasLobbyControls && (room.canLobby || room.canManagePrivacy); enabled: !room.isBusy; onClicked: menus.ShowLobbyControls() }
    }
    Entry {
        place: root.places.lobbyMenu
        content: ActionTile { objectName: "roomChairs"; text: "طرح صندلی"; iconName: "weekend"; visible: room.hasLobbyControls && room.canLobby; enabled: !room.isBusy; onClicked: menus.ShowChairSkins() }
    }
    Entry {
        place: root.places.lobbyMenu
        content: ActionTile { objectName: "roomBackground"; text: "پس‌زمینه"; iconName: "wallpaper"; visible: room.canLobby; enabled: !room.isBusy; onClicked: menus.ShowBackgrounds() }
    }
    Entry {
        place: root.places.lobbyMenu
        content: ActionTile { objectName: "lockHands"; text: "قفل دست"; iconName: "pan_tool"; visible: room.canLobby; lit: room.isHandUpLocked; enabled: !room.isBusy; onClicked: menus.ToggleHandLock() }
    }
    Entry {
        place: root.places.lobbyMenu
        content: ActionTile { objectName: "pinMessage"; text: "پیام پین‌شده"; iconName: "place"; visible: room.canLobby; enabled: !room.isBusy; onClicked: menus.ShowPin() }
    }
    Entry {
        place: root.places.lobbySigns
        content: CountChip { iconName: "pan_tool"; tint: Theme.danger; visible: room.isHandUpLocked }
    }
    Entry {
        place: root.places.lobbyNotices
        content: PinnedMessage { text: room.pinnedMessage }
    }
    Entry {
        place: root.places.playerActions
        content: ActionTile { objectName: "transferRoom"; text: "انتقال مالکیت"; iconName: "vpn_key"; tint: Theme.accent; visible: room.canTransferOwnership; enabled: !room.isBusy; onClicked: menus.ConfirmTransfer() }
    }

    BackgroundPicker { id: backgrounds }
    ManagementDialog { id: dialog }
    MessageWindow { id: notice; place: 0.2 }
}
