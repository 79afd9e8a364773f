import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

T.Slider {
    id: root

    property color tint: Theme.accent
    // Looks pressed.
    property bool held: pressed

    implicitWidth: 4 * Theme.touch
    implicitHeight: Theme.touch
    focusPolicy: Qt.TabFocus
    opacity: enabled ? 1 : Theme.disabledOpacity

    background: FillTrack {
        x: root.leftPadding
        y: (root.height - height) / 2
        width: root.availableWidth
        height: 1.5 * Theme.step
        share: root.position
        tint: root.tint
    }
    handle: Rectangle {
        x: root.leftPadding + root.visualPosition * (root.availableWidth - width)
        y: (root.height - height) / 2
        width: Theme.iconSize
        height: width
        radius: width / 2
        scale: root.held ? 1.2 : 1
        color: Theme.text
        border.color: root.tint
        border.width: 3 * Theme.line

        Behavior on scale { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }

        FocusRing { visible: root.visualFocus; radius: height / 2 }
    }
}
