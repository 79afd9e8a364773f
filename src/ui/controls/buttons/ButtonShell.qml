import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// What all buttons share: the answer to a press, and the busy state, which takes no input.
T.Button {
    id: root

    property string iconName
    property bool busy: false
    property color tint: Theme.text
    property color ink: tint
    property color focusInk: Theme.text
    property real iconSize: Theme.iconSize

    implicitWidth: Math.max(Theme.touch, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Theme.touch
    focusPolicy: busy ? Qt.NoFocus : Qt.TabFocus
    hoverEnabled: Application.styleHints.useHoverEffects
    opacity: enabled ? 1 : Theme.disabledOpacity
    scale: down ? 0.97 : 1
    onBusyChanged: if (busy) focus = false

    Behavior on scale { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }

    Loader {
        anchors.fill: parent
        active: root.busy
        sourceComponent: MouseArea { Spinner { anchors.centerIn: parent; size: Theme.iconSize; color: root.ink } }
    }
    FocusRing { visible: root.visualFocus; border.color: root.focusInk }
}
