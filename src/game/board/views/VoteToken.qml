import QtQuick
import Dravelin.Game
import Dravelin.Ui

Item {
    property alias text: button.text
    property string hint: "به بازیکن وسط میز رأی می‌دهید؟"
    // Whether the game waits for the player to press it.
    property bool isAwaited: true

    width: button.width + Theme.gap
    height: Theme.touch + 2 * Theme.margin
    Component.onCompleted: if (isAwaited) GamePlayManager.instance.CallPlayer()

    Vote { id: token }
    MainButton {
        id: button
        anchors.centerIn: parent
        width: 36 * Theme.step
        text: "رأی می‌دهم"
        iconName: "pan_tool"
        onClicked: token.vote()
    }
}
