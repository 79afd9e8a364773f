import QtQuick
import QtQuick.Layouts
import Dravelin.Game
import Dravelin.Net
import Dravelin.Talk
import Dravelin.Ui

// The bottom of the board: whatever the player may do now, and a line that says so.
Item {
    id: root

    required property GamePlayManager board
    required property GameSession session
    property bool awaitsConfirmation
    property bool isAccused
    // Stands in place of the hint, at any length.
    property string told
    readonly property alias tray: tray
    readonly property alias dayTray: dayTray
    readonly property alias exitButton: exit
    readonly property alias tools: tools

    readonly property string hint: {
        if (session.isOver)
            return "این بازی به اتمام رسیده است"
        if (awaitsConfirmation)
            return "انتخابتان را روی میز تأیید کنید"
        const offered = Array.from(tray.children).concat(Array.from(dayTray.children)).find(token => token.hint)
        if (offered)
            return offered.hint
        if (session.isModerator)
            return "شما گردانندهٔ این بازی هستید"
        if (!session.isPlayer)
            return RoomListening.instance.isListening ? "" : "شما تماشاگر این بازی هستید"
        if (board.isLocalPlayerDye)
            return "از بازی بیرون رفتید؛ می‌توانید تماشا کنید"
        if (isAccused)
            return "دیگران دربارهٔ شما رأی می‌دهند"
        if (board.hasFloor)
            return "همه به شما گوش می‌دهند"
        if (!board.isNight)
            return "گوش کنید و منتظر نوبت بمانید"
        return board.hasNoAbilities ? "گرداننده قابلیت‌های شما را بسته است" : "شهر در خواب است…"
    }

    component Told: RichLabel { width: parent.width; source: root.told; isSentence: true; wrapMode: Text.Wrap }
    component MoreMark: Rectangle {
        property alias name: arrow.name

        anchors.verticalCenter: trayScroll.verticalCenter
        width: Theme.margin
        height: width
        radius: width / 2
        color: Theme.raised

        Icon { id: arrow; anchors.centerIn: parent; size: parent.width; color: Theme.accent }
    }

    height: 30 * Theme.step

    Rectangle {
        anchors { fill: parent; bottomMargin: -radius }
        radius: 2 * Theme.radius
        color: Theme.faded(Theme.page, 0.9)
    }
    VoiceTray {
        id: voice
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gap; topMargin: Theme.step }
        text: root.hint

        Row { id: tools; Layout.preferredWidth: visibleChildren.length > 0 ? implicitWidth : 0 }
    }
    Card {
        x: voice.x + voice.textPlace.x
        y: voice.y
        width: voice.textPlace.width
        height: voice.height
        visible: root.told !== ""

        ScrollArea {
            id: toldView
            objectName: "wordsBelow"
            anchors { left: parent.left; right: parent.right; margins: Theme.step; verticalCenter: parent.verticalCenter }
            height: Math.min(contentHeight, parent.height - Theme.step)
            contentHeight: words.height

            // Longer words are written smaller, and beyond that they scroll.
            Told { id: large; visible: false }
            Told {
                id: words
                size: large.height > voice.height - Theme.step ? Theme.remarkSize : large.size
                onSourceChanged: toldView.contentY = 0
            }
            MoreBelow { view: toldView }
        }
    }
    Icon {
        anchors { horizontalCenter: parent.horizontalCenter; verticalCenter: trayScroll.verticalCenter }
        visible: trays.width + controls.width === 0
        name: root.board.isNight ? "nights_stay" : "hearing"
        size: 9 * Theme.step
        color: Theme.outline
    }
    TrayScroll {
        id: trayScroll

        readonly property real gap: controls.width > 0 && trays.width > 0 ? Theme.step : 0
        readonly property real edge: callManager.width + Theme.gap
        readonly property real room: root.width - edge - controls.width - gap - Theme.step

        x: controls.x + controls.width + gap
        anchors { bottom: parent.bottom; bottomMargin: Theme.gap }
        width: Math.min(trays.width, room)
        height: Theme.touch + 2 * Theme.margin
        excess: trays.width - width

        Row {
            id: trays
            x: trayScroll.offset - trayScroll.excess

            Row { id: tray }
            Row { id: dayTray }
        }
    }
    // What has been scrolled away goes under the buttons.
    Rectangle {
        width: trayScroll.x + Theme.gap
        anchors { top: trayScroll.top; topMargin: Theme.margin; bottom: parent.bottom }
        visible: trayScroll.excess > 0
        gradient: Gradient {
            orientation: Gradient.Horizontal

            GradientStop { position: 1 - Theme.gap / trayScroll.x; color: Theme.page }
            GradientStop { position: 1; color: Theme.faded(Theme.page, 0) }
        }

        InputBlocker {}
    }
    MoreMark { x: trayScroll.x; visible: trayScroll.offset < trayScroll.excess - 1; name: "chevron_left" }
    MoreMark { x: trayScroll.x + trayScroll.width - width; visible: trayScroll.offset > 1; name: "chevron_right" }
    IconButton {
        id: callManager
        objectName: "callManager"
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: trayScroll.verticalCenter }
        iconName: "support_agent"
        tint: Theme.quietText
        filled: true
        onClicked: root.board.SendAdminReqwuest()
    }
    PlainLabel {
        anchors { horizontalCenter: callManager.horizontalCenter; bottom: trayScroll.bottom }
        text: "ناظر"
        size: Theme.remarkSize
        bold: true
    }
    Row {
        id: controls
        x: Math.max((root.width - width - trayScroll.gap - trayScroll.width) / 2, trayScroll.edge)
        anchors.verticalCenter: trayScroll.verticalCenter
        width: visibleChildren.length > 0 ? implicitWidth : 0
        spacing: Theme.step

        QuietButton {
            anchors.verticalCenter: parent.verticalCenter
            // It leaves room for four tools.
            width: 15 * Theme.step
            visible: root.board.canSkip
            enabled: !root.board.isSkipBlocked
            text: "پایان نوبت"
            size: Theme.textSize
            onClicked: root.board.SkipTurnME()
        }
        IconButton {
            objectName: "pauseGame"
            anchors.verticalCenter: parent.verticalCenter
            visible: root.board.canPause
            iconName: "pause"
            filled: true
            onClicked: NetworkManager.instance.PauseGame()
        }
        IconButton {
            objectName: "resumeGame"
            anchors.verticalCenter: parent.verticalCenter
            visible: root.board.canResume
            iconName: "play_arrow"
            filled: true
            onClicked: NetworkManager.instance.ResumeGame()
        }
        QuietButton {
            id: exit
            anchors.verticalCenter: parent.verticalCenter
            visible: false
            text: "خروج از بازی"
            iconName: "logout"
            size: Theme.textSize
            tint: Theme.danger
            onClicked: root.session.LeaveGame()
        }
    }
}
