import QtQuick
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
    readonly property alias tray: tray
    readonly property alias dayTray: dayTray
    readonly property alias exitButton: exit

    readonly property string hint: {
        if (session.isOver)
            return "این بازی به اتمام رسیده است"
        if (awaitsConfirmation)
            return "انتخابتان را روی میز تایید کنید"
        const tokens = Array.from(tray.children).concat(Array.from(dayTray.children))
        if (tokens.some(token => token instanceof AbilityToken))
            return "نشان را بکشید و روی یک بازیکن رها کنید"
        if (tokens.length > 0)
            return "به بازیکن وسط میز رای می‌دهید؟"
        if (session.isModerator)
            return "شما گرداننده‌ی این بازی هستید"
        if (!session.isPlayer)
            return "شما تماشاگر این بازی هستید"
        if (board.isLocalPlayerDye)
            return "از بازی بیرون رفتید؛ می‌توانید تماشا کنید"
        if (board.hasFloor)
            return "همه به شما گوش می‌دهند"
        return board.isNight ? "شهر در خواب است…" : "گوش کنید و منتظر نوبت بمانید"
    }

    height: 30 * Theme.step

    Rectangle {
        anchors { fill: parent; bottomMargin: -radius }
        radius: 2 * Theme.radius
        color: Theme.faded(Theme.page, 0.9)
    }
    VoiceTray {
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gap; topMargin: Theme.step }
        text: root.hint
    }
    Icon {
        anchors.centerIn: offers
        visible: offers.width === 0
        name: root.board.isNight ? "nights_stay" : "hearing"
        size: 9 * Theme.step
        color: Theme.outline
    }
    IconButton {
        id: callModerator
        objectName: "callModerator"
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: offers.verticalCenter }
        iconName: "support_agent"
        tint: Theme.quietText
        filled: true
        onClicked: root.board.SendAdminReqwuest()
    }
    Row {
        id: offers

        readonly property real edge: callModerator.width + Theme.gap
        readonly property real room: root.width - edge - Theme.step

        x: Math.max((root.width - width) / 2, edge - (1 - scale) * width / 2)
        anchors { bottom: parent.bottom; bottomMargin: Theme.gap }
        height: Theme.touch + 2 * Theme.margin
        spacing: Theme.step
        scale: Math.min(1, room / Math.max(1, width))

        Row { id: dayTray }
        Row { id: tray }
        QuietButton {
            anchors.verticalCenter: parent.verticalCenter
            visible: root.board.hasFloor || root.session.isModerator
            text: "پایان نوبت"
            size: Theme.textSize
            onClicked: root.board.SkipTurnME()
        }
        IconButton {
            objectName: "pauseGame"
            anchors.verticalCenter: parent.verticalCenter
            visible: root.session.isModerator
            iconName: "pause"
            filled: true
            onClicked: NetworkManager.instance.PauseGame()
        }
        IconButton {
            objectName: "resumeGame"
            anchors.verticalCenter: parent.verticalCenter
            visible: root.session.isModerator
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
            onClicked: root.board.ExitFromGame()
        }
    }
}
