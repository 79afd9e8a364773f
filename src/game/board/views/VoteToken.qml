import QtQuick
import Dravelin.Game
import Dravelin.Ui

Item {
    property alias text: button.text
    property string hint: "به بازیکن وسط میز رأی می‌دهید؟"

    width: button.width + Theme.gap
    height: Theme.touch + 2 * Theme.margin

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
