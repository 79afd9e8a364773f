import QtQuick
import QtQuick.Layouts
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Media
import Dravelin.Net
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Table
import Dravelin.Talk
import Dravelin.Ui

// The room before its game starts.
Item {
    id: root

    readonly property alias tools: toolRow
    readonly property alias menuEntries: menuGrid
    readonly property alias signs: signRow
    readonly property alias notices: noticeColumn

    function leave() {
        if (pad.visible)
            leaving.visible = true
        else
            NetworkManager.instance.LeftRoom()
    }

    // Opens a panel in place of the moderators' menu.
    function open(panel: Item) {
        menu.visible = false
        panel.visible = true
    }

    anchors.fill: parent
    visible: false
    onVisibleChanged: {
        for (const panel of [menu, announcement, scenarios, banList, peers, password, leaving, chatSheet, help, settings])
            panel.visible = false
    }

    References { target: UIManager.instance; property Item panelCustomRoomLobbye: root }
    CustomRoomManager {
        id: room
        positionsManager: table.seats
        roomPasswordHandler: password.handler
        txtRoomName: roomName
        txtRoomSebario: scenarioName
        txtCreatorDisplayname: creator
        txtRoomCount: memberCount
        txtViewerCount: viewerCount
        txtTotalviewerCount: totalViewers
        btnStartGame: start
        btnJoinRoom: join
        btnJoinAsViewer: watch
        swipe: pad
        panelReconnecting: reconnecting
        btnManage: manage
        btnListen: listen
        btnListen2: listenToAll
        btnBanList: bans
        btnSendMessage: announce
        btnLockJoin: lockJoin
        btnLockMic: lockMic
        btnLockEmoji: lockEmoji
        btnSetNight: night
        btnEnableVoipGroup: voiceGroup
        btnClearVoipGroup: clearGroup
        btnEnableSendMessage: lockChat
        btnDisableViewChat: lockViewerChat
        imgLockJoin: joinMark
        imgLockMic: micMark
        imgLockEmoji: emojiMark
        imgDisableSendMessage: chatMark
        imgVoipGroupEnable: groupMark
        panelSendMessage: announcement
        txtSendMessage: announcementText
        panelChangeSenario: scenarios
        rootLopBackMessage: announcements
        templateLoopBackMessage: Card {
            property alias text: line.text

            width: announcements.width
            height: line.height + 2 * Theme.gap
            border.color: Theme.accent

            Paragraph {
                id: line
                anchors.centerIn: parent
                width: parent.width - 2 * Theme.gap
                maximumLineCount: 5
                size: Theme.remarkSize
                centered: true
            }
        }
    }
    NewScenarioRoomSettingsLauncher { id: launcher }
    BackHandler { onBack: root.leave() }
    InputBlocker {}

    TableView {
        id: table
        anchors.fill: parent
        topInset: noticeColumn.y + noticeColumn.height + Theme.step
        bottomInset: footer.height

        Column {
            id: marks
            y: Theme.margin
            width: parent.width
            spacing: Theme.step

            Item {
                anchors.horizontalCenter: parent.horizontalCenter
                width: TableMetrics.chair
                height: width

                ScenarioPicture { anchors { fill: parent; margins: 3 * Theme.line } scenario: room.senario }
                Card { anchors.fill: parent; color: "transparent"; border { color: Theme.page; width: Theme.step } }
            }
            Heading { id: scenarioName; width: parent.width; centered: true; style: Text.Outline; styleColor: Theme.page }
            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: Theme.step

                CountChip { id: memberCount; iconName: "event_seat"; tint: Theme.accent }
                CountChip { id: viewerCount; iconName: "visibility" }
            }
            Row {
                id: signRow
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: Theme.step

                CountChip { id: joinMark; iconName: "lock"; tint: Theme.danger }
                CountChip { id: micMark; iconName: "mic_off"; tint: Theme.danger }
                CountChip { id: emojiMark; iconName: "mood_bad"; tint: Theme.danger }
                CountChip { id: chatMark; iconName: "speaker_notes_off"; tint: Theme.danger }
                CountChip { id: groupMark; iconName: "record_voice_over"; tint: Theme.success }
            }
        }
        SwipePad {
            id: pad
            objectName: "lobbyPad"

            // A pinned message leaves less room below the marks.
            readonly property real space: parent.height - marks.y - marks.height - Theme.step - height

            anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: Math.max(0, Math.min(space, Theme.touch)) }
            raisesHand: true
        }
        Column { id: announcements; anchors { bottom: pad.top; bottomMargin: Theme.gap } width: parent.width; spacing: Theme.step }
    }

    Rectangle {
        id: header
        width: parent.width
        height: Theme.touch + 2 * Theme.gap
        color: Theme.faded(Theme.page, 0.94)

        InputBlocker {}
        RowLayout {
            anchors { fill: parent; margins: Theme.gap }
            spacing: Theme.step

            IconButton { objectName: "back"; iconName: "arrow_forward"; filled: true; onClicked: root.leave() }
            Column {
                Layout.fillWidth: true
                clip: true

                FittedLabel { id: roomName; width: parent.width; size: Theme.headingSize; bold: true }
                RowLayout {
                    id: creator

                    property alias source: creatorName.source

                    width: parent.width
                    height: TableMetrics.plate
                    spacing: Theme.step

                    PlainLabel { visible: creatorName.source !== ""; text: "سازنده:"; size: Theme.remarkSize; quiet: true }
                    RichLabel { id: creatorName; Layout.fillWidth: true; Layout.maximumHeight: creator.height; size: Theme.remarkSize }
                }
            }
            Row { id: toolRow; Layout.preferredWidth: visibleChildren.length > 0 ? implicitWidth : 0; spacing: Theme.step }
            IconButton { objectName: "roleHelp"; iconName: "menu_book"; filled: true; onClicked: help.openInLobby() }
            IconButton { id: manage; objectName: "manageRoom"; iconName: "tune"; filled: true; onClicked: menu.visible = true }
        }
    }
    Column {
        id: noticeColumn
        // Beside the quick-access button.
        anchors { left: parent.left; right: parent.right; top: header.bottom; leftMargin: Theme.gap; rightMargin: Theme.touch; topMargin: Theme.step }
        height: visibleChildren.length > 0 ? implicitHeight : 0
    }
    ReconnectNotice {
        id: reconnecting
        isSilent: room.isSilent
        anchors { left: parent.left; leftMargin: Theme.gap; top: noticeColumn.bottom; topMargin: Theme.step }
    }

    Rectangle {
        id: footer
        anchors.bottom: parent.bottom
        width: parent.width
        height: header.height + voice.height
        color: header.color

        InputBlocker {}
        VoiceTray {
            id: voice
            anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gap; topMargin: Theme.step }
            quotaShown: limiter.isLimited && MicrophoneRight.instance.hasSeat

            VoipLimiter { id: limiter; imgLimiter: voice.quota }
            // Only who neither sits nor watches may listen.
            Row {
                Layout.preferredWidth: visibleChildren.length > 0 ? implicitWidth : 0
                Layout.preferredHeight: Theme.touch
                visible: watch.visible && !RoomListening.instance.isListening

                BarButton {
                    id: listen; objectName: "btnListen"; width: 14 * Theme.step; text: "شنود عمومی"; iconName: "hearing"
                    onClicked: RoomListening.instance.ListenToRoom()
                }
                BarButton {
                    id: listenToAll; objectName: "btnListen2"
                    width: 14 * Theme.step; text: "شنود کامل"; iconName: "headset"
                    onClicked: RoomListening.instance.ListenToRoom2()
                }
            }
        }
        RowLayout {
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.gap }
            height: Theme.touch
            spacing: Theme.gap

            MainButton { id: join; objectName: "joinRoom"; Layout.fillWidth: true; text: "نشستن"; iconName: "event_seat"; onClicked: room.Join() }
            MainButton {
                id: start
                objectName: "startGame"
                Layout.fillWidth: join.visible
                text: "شروع بازی"
                quiet: join.visible
                onClicked: NetworkManager.instance.SendStartGame()
            }
            QuietButton { objectName: "roomSettingsButton"; visible: launcher.showing; iconName: "settings"; onClicked: launcher.Open() }
            QuietButton { id: watch; objectName: "watchRoom"; text: start.visible ? "" : "تماشا"; iconName: "visibility"; onClicked: room.JoinAsViewer() }
            ChatOpener { Layout.fillWidth: !join.visible; chat: chatSheet.chat; onClicked: chatSheet.visible = true }
        }
    }

    RoomSettingsPage { id: settings }
    EmojiSheet {}
    RoomChatSheet { id: chatSheet }
    RoleHelp { id: help; readonly property int scenario: room.senario; onScenarioChanged: binder.SetSenario(scenario) }
    RoomPasswordPrompt { id: password }
    PopupDialog {
        id: menu

        // Who loses the right to manage the room loses the menu too, and what it has opened.
        readonly property bool isOffered: manage.visible

        onIsOfferedChanged: {
            if (!isOffered)
                for (const panel of [menu, announcement, scenarios, banList, peers])
                    panel.visible = false
        }
        title: "مدیریت اتاق"
        closeText: "بستن"

        TileGrid {
            id: menuGrid

            ActionTile { text: "تغییر سناریو"; iconName: "style"; tint: Theme.accent; onClicked: root.open(scenarios) }
            ActionTile { text: "حاضران"; iconName: "people"; tint: Theme.gem; onClicked: root.open(peers) }
            ActionTile { id: bans; text: "اخراج‌شدگان"; iconName: "block"; tint: Theme.danger; onClicked: root.open(banList) }
            ActionTile { id: lockJoin; text: "قفل ورود"; iconName: "lock"; onClicked: room.ToggleLockJoin() }
            ActionTile { id: lockMic; text: "قفل میکروفن"; iconName: "mic_off"; onClicked: room.ToggleLockMic() }
            ActionTile { id: lockEmoji; text: "قفل ایموجی"; iconName: "mood_bad"; onClicked: room.ToggleLockEmoji() }
            ActionTile { id: lockChat; text: "قفل گفتگو"; iconName: "speaker_notes_off"; onClicked: room.ToggleLockChat() }
            ActionTile { id: lockViewerChat; text: "قفل پیام تماشاگر"; iconName: "visibility_off"; onClicked: room.ToggleLockViewerChat() }
            ActionTile { id: night; text: "شب"; iconName: "brightness_2"; onClicked: room.ToggleNight() }
            ActionTile { id: voiceGroup; text: "گروه صدا"; iconName: "record_voice_over"; onClicked: room.ToggleVoipGroup() }
            ActionTile { id: clearGroup; text: "خالی کردن گروه"; iconName: "clear_all"; onClicked: room.ClearVoipGroup() }
            ActionTile { id: announce; text: "پیام به همه"; iconName: "announcement"; onClicked: root.open(announcement) }
        }
        PlainLabel { id: totalViewers; width: parent.width; size: Theme.remarkSize; quiet: true; centered: true }
    }
    PopupDialog {
        id: announcement
        title: "پیام به همه"
        buttons: MainButton { text: "ارسال"; enabled: announcementText.length > 0; onClicked: room.SendModeratorMessage() }
        closeText: "انصراف"

        InputField { id: announcementText; startsFocused: true; width: parent.width; maximumLength: 200; onAccepted: room.SendModeratorMessage() }
    }
    ScenarioChooser { id: scenarios; manager: room }
    BanListDialog { id: banList }
    PeersDialog { id: peers }
    PopupDialog {
        id: leaving
        title: "از اتاق بیرون می‌روید؟"
        message: "صندلی شما آزاد می‌شود."
        iconName: "exit_to_app"
        tint: Theme.danger
        buttons: MainButton { objectName: "leaveRoom"; text: "خروج"; tint: Theme.danger; onClicked: NetworkManager.instance.LeftRoom() }
        closeText: "انصراف"
    }
}
