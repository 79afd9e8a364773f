import QtQuick
import Dravelin.Ui

// A button of a bar at a page's foot: an icon over its name.
PlainButton {
    id: root

    property string iconName

    height: parent ? parent.height : 0
    hoverEnabled: Application.styleHints.useHoverEffects

    background: Rectangle { radius: Theme.radius; color: Theme.raised; visible: root.down || root.hovered }

    Column {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width

        Icon { anchors.horizontalCenter: parent.horizontalCenter; name: root.iconName; color: Theme.accent }
        PlainLabel { width: parent.width; text: root.text; size: Theme.remarkSize; centered: true }
    }
}
