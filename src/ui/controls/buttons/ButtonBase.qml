import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// What all buttons share: the caption with its icon, the answer to a press, and the busy state, which takes no input.
T.Button {
    id: root

    property string iconName
    property bool busy: false
    property color tint: Theme.text
    property color ink: tint
    property color focusInk: Theme.text
    property int size: Theme.headingSize
    property real iconSize: Math.round(size * 1.2)
    // The least that stays free at each end of the caption.
    property int edge: Theme.step

    implicitWidth: Math.max(Theme.touch, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Theme.touch
    horizontalPadding: 3 * Theme.step
    spacing: Theme.step
    focusPolicy: busy ? Qt.NoFocus : Qt.TabFocus
    hoverEnabled: Application.styleHints.useHoverEffects
    opacity: enabled ? 1 : Theme.disabledOpacity
    scale: down ? 0.97 : 1
    onBusyChanged: if (busy) focus = false

    Behavior on scale { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }

    contentItem: Item {
        id: face

        readonly property real iconRoom: root.iconName ? root.iconSize + (root.text ? root.spacing : 0) : 0

        implicitWidth: iconRoom + Math.ceil(caption.implicitWidth)

        Row {
            anchors.centerIn: parent
            spacing: root.spacing
            visible: !root.busy

            Icon {
                anchors.verticalCenter: parent.verticalCenter
                visible: root.iconName !== ""
                name: root.iconName
                size: root.iconSize
                color: root.ink
            }
            FittedLabel {
                id: caption
                anchors.verticalCenter: parent.verticalCenter
                width: Math.min(Math.ceil(implicitWidth), root.width - 2 * root.edge - face.iconRoom)
                visible: root.text !== ""
                text: root.text
                size: root.size
                bold: true
                centered: true
                color: root.ink
            }
        }
    }

    Loader {
        anchors.fill: parent
        active: root.busy
        sourceComponent: MouseArea { Spinner { anchors.centerIn: parent; size: Theme.iconSize; color: root.ink } }
    }
    FocusRing { visible: root.visualFocus; border.color: root.focusInk }
}
