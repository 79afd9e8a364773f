import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// A button of a bar at a page's foot: an icon over its name.
T.Button {
    id: root

    property string iconName

    height: parent ? parent.height : 0
    focusPolicy: Qt.TabFocus
    hoverEnabled: Application.styleHints.useHoverEffects

    background: Rectangle { radius: Theme.radius; color: Theme.raised; visible: root.down || root.hovered }

    Column {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width

        Icon { anchors.horizontalCenter: parent.horizontalCenter; name: root.iconName; color: Theme.accent }
        PlainLabel { width: parent.width; text: root.text; size: Theme.remarkSize; centered: true }
    }
    FocusRing { visible: root.visualFocus }
}
