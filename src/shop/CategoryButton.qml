import QtQuick
import Dravelin.Ui

PlainButton {
    id: root

    property string iconName
    property bool chosen

    height: Theme.touch
    opacity: enabled ? 1 : Theme.disabledOpacity

    background: Rectangle {
        anchors { fill: parent; margins: Theme.step / 2 }
        radius: Theme.radius
        color: root.chosen ? Theme.faded(Theme.accent, 0.16) : root.down ? Theme.raised : "transparent"
    }

    Column {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width

        Icon { anchors.horizontalCenter: parent.horizontalCenter; name: root.iconName; color: root.chosen ? Theme.accent : Theme.quietText }
        PlainLabel { width: parent.width; text: root.text; size: Theme.remarkSize; centered: true; color: root.chosen ? Theme.accent : Theme.quietText }
    }
}
