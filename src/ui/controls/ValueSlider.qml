import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

T.Slider {
    id: root

    property color tint: Theme.accent
    readonly property bool held: pressed || finger.pressed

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

    // The slider itself would take every drag of the mouse that begins on it, also one that scrolls the page. A tap that
    // leaves the value where it was counts as a move, too.
    MouseArea {
        id: finger

        property point start

        function take(x: real) {
            const share = (x - root.leftPadding - root.handle.width / 2) / (root.availableWidth - root.handle.width)
            const position = Math.max(0, Math.min(1, share))
            root.value = root.valueAt(root.mirrored ? 1 - position : position)
            root.moved()
        }
        function isFar(distance: real): bool { return Math.abs(distance) >= drag.threshold }

        anchors.fill: parent
        onPressed: mouse => {
            start = Qt.point(mouse.x, mouse.y)
            preventStealing = false
        }
        onPositionChanged: mouse => {
            if (isFar(mouse.x - start.x) && !isFar(mouse.y - start.y))
                preventStealing = true
            if (preventStealing)
                take(mouse.x)
        }
        onClicked: mouse => {
            if (preventStealing || !isFar(mouse.y - start.y))
                take(mouse.x)
        }
    }
}
