import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

T.CheckBox {
    id: root

    implicitWidth: Math.max(Theme.touch, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Theme.touch
    rightPadding: indicator.width + Theme.gap
    focusPolicy: Qt.TabFocus
    opacity: enabled ? 1 : Theme.disabledOpacity

    contentItem: PlainLabel { text: root.text }
    indicator: Rectangle {
        anchors { left: parent.left; verticalCenter: parent.verticalCenter }
        width: Theme.iconSize
        height: width
        radius: Theme.step
        scale: root.down ? 0.9 : 1
        color: root.checked ? Theme.accent : "transparent"
        border.color: root.checked ? Theme.accent : Theme.quietText
        border.width: Theme.line

        Icon {
            anchors.centerIn: parent
            visible: root.checked
            name: "check"
            size: 4 * Theme.step
            color: Theme.accentText
        }
        FocusRing { visible: root.visualFocus; radius: parent.radius + 2 * Theme.line }
    }
}
