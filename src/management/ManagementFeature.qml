import QtQuick
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Management
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Table
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places
    // The seat of the player on whom the player panel is open, or -1.
    readonly property int player: UserPropertiesManager.instance.seat < TableMetrics.firstModerator ? UserPropertiesManager.instance.seat : -1

    function playClick() { FxPlayer.instance?.PlayFx(0) }

    // Whoever rules a room hears that a press was taken.
    component RoomCommand: ActionTile {
        enabled: !room.isBusy
        onClicked: root.playClick()
    }
    // A command to the running game, offered while the room takes it. It asks its question first. Its tile stands in the
    // panel of a player, whom it need not be about, and has room for two or three short words. What lifts a limit is
    // offered by ManagementMenus::ListLimits, too, and `game.kill-night.remove` only there.
    component ModeratorCommand: RoomCommand {
        required property string command
        required property string question
        // It goes to the player on whom the player panel is open.
        property bool isAboutPlayer

        objectName: command
        visible: room.allowedActions.includes(command) && (root.player >= 0 || !isAboutPlayer)
        onClicked: menus.ChooseGameAction(command, question, isAboutPlayer ? root.player : -1)
    }

    anchors.fill: parent

    Page { layer: Page.OverRoom; closedBy: 0 }
    RoomManagementClientBridge { id: room; publicNotice: notice.view }
    ManagedBoard { id: board; bridge: room }
    ManagementMenus { id: menus; bridge: room; dialog: dialog.controller; backgroundPicker: backgrounds.picker }

    Entry {
        place: root.places.roomListTools
        content: IconButton {
            objectName: "sortRooms"; iconName: "sort"; filled: true; enabled: room.hasDirectory
            onClicked: { root.playClick(); menus.ShowSort() }
        }
    }
    // For those who have no menu to find it in.
    Entry {
        place: root.places.lobbyTools
        content: IconButton {
            objectName: "lobbyPrivacy"; iconName: "tune"; filled: true
            visible: room.canManagePrivacy && !room.canLobby; enabled: !room.isBusy
            onClicked: { root.playClick(); menus.ShowPrivacySettings() }
        }
    }
    Entry {
        place: root.places.lobbyMenu
        content: RoomCommand {
            objectName: "lobbyControls"; text: "تنظیمات لابی"; iconName: "tune"
            visible: room.hasLobbyControls && (room.canLobby || room.canManagePrivacy)
            onClicked: menus.ShowLobbyControls()
        }
    }
    Entry {
        place: root.places.lobbyMenu
        content: RoomCommand {
            objectName: "roomChairs"; text: "طرح صندلی"; iconName: "weekend"
            visible: room.hasLobbyControls && room.canLobby
            onClicked: menus.ShowChairSkins()
        }
    }
    Entry {
        place: root.places.lobbyMenu
        content: RoomCommand {
            objectName: "roomBackground"; text: "پس‌زمینه"; iconName: "wallpaper"; visible: room.canLobby
            onClicked: menus.ShowBackgrounds()
        }
    }
    Entry {
        place: root.places.lobbyMenu
        content: RoomCommand {
            objectName: "lockHands"; text: "قفل بلند کردن دست"; iconName: "pan_tool"
            visible: room.canLobby; lit: room.isHandUpLocked
            onClicked: menus.ToggleHandLock()
        }
    }
    Entry {
        place: root.places.lobbyMenu
        content: RoomCommand { objectName: "pinMessage"; text: "پیام پین‌شده"; iconName: "push_pin"; visible: room.canLobby; onClicked: menus.ShowPin() }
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
        content: RoomCommand {
            objectName: "transferRoom"; text: "انتقال مالکیت"; iconName: "vpn_key"
            tint: Theme.accent; visible: room.canTransferOwnership
            onClicked: menus.ConfirmTransfer()
        }
    }
    Entry {
        place: root.places.gameTools
        content: IconButton { objectName: "gameLimits"; iconName: "gavel"; filled: true; visible: room.canGame; onClicked: menus.ShowLimits() }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.ability.add-day"; question: "افزودن یک روز محدودیت قابلیت"; isAboutPlayer: true
            text: "منع قابلیت"; iconName: "flash_off"; tint: Theme.danger
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.ability.clear"; question: "رفع محدودیت قابلیت"; isAboutPlayer: true
            text: "رفع منع قابلیت"; iconName: "flash_on"; tint: Theme.success
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.time.add"; question: "افزودن ۱۰ ثانیه"
            text: "10 ثانیه بیشتر"; iconName: "more_time"
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.vote.add-day"; question: "افزودن یک روز محدودیت رأی"; isAboutPlayer: true
            text: "منع رأی"; iconName: "block"; tint: Theme.danger
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.vote.clear"; question: "رفع محدودیت رأی"; isAboutPlayer: true
            text: "رفع منع رأی"; iconName: "how_to_vote"; tint: Theme.success
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.time.subtract"; question: "کاهش ۱۰ ثانیه"
            text: "10 ثانیه کمتر"; iconName: "timelapse"; enabled: !room.isBusy && board.canSubtractTime
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.kill-night.add"; question: "ثبت خروج در پایان نزدیک‌ترین شب"; isAboutPlayer: true
            text: "خروج پایان شب"; iconName: "bedtime"; tint: Theme.danger
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.section.skip"; question: "عبور بدون اجرای انتخاب‌های حل‌نشدهٔ بخش جاری"
            text: "عبور از این بخش"; iconName: "skip_next"
        }
    }
    Entry {
        place: root.places.moderatorActions
        content: ModeratorCommand {
            command: "game.phase.next"; question: "پایان فاز جاری و ورود به روز یا شب بعد"
            text: "پایان فاز"; iconName: "fast_forward"
        }
    }
    // As long as it is off, everybody hears those whom the player panel has put into the voice group. It stands among the
    // tiles that stay: behind those that come and go with a clock it would begin a row, and move the panel under the finger.
    Entry {
        place: root.places.playerActions
        content: RoomCommand {
            objectName: "gameVoiceGroup"; text: "گروه صدا"; iconName: "record_voice_over"
            visible: room.canGame; lit: board.isVoiceGroupOn
            onClicked: CustomRoomManager.instance.ToggleVoipGroup()
        }
    }

    BackgroundPicker { id: backgrounds }
    ManagementDialog { id: dialog; isBusy: room.isBusy }
    MessageWindow { id: notice; place: 0.17 }
}
