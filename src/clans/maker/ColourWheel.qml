import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// Where the player picks a colour: the hue and its strength on the disc, and how light it is below.
Column {
    id: root

    property color color: "white"

    signal updated

    function choose(hue: real, saturation: real, lightness: real) {
        color = Qt.hsva(hue, saturation, lightness, 1)
        updated()
    }

    spacing: Theme.gap

    ColourDisc {
        id: disc
        objectName: "colourDisc"
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width, 48 * Theme.step)
        height: width

        MouseArea {
            function pick(mouse) {
                const x = mouse.x - width / 2
                const y = height / 2 - mouse.y
                const turn = Math.atan2(y, x) / (2 * Math.PI)
                root.choose(turn < 0 ? turn + 1 : turn, Math.min(1, 2 * Math.hypot(x, y) / width), root.color.hsvValue)
            }

            anchors.fill: parent
            preventStealing: true
            onPressed: mouse => pick(mouse)
            onPositionChanged: mouse => pick(mouse)
        }
        Rectangle {
            readonly property real angle: 2 * Math.PI * root.color.hsvHue
            readonly property real distance: root.color.hsvSaturation * disc.width / 2

            x: (disc.width - width) / 2 + distance * Math.cos(angle)
            y: (disc.height - height) / 2 - distance * Math.sin(angle)
            width: Theme.iconSize
            height: width
            radius: width / 2
            color: root.color
            border { width: 2 * Theme.line; color: Theme.text }
        }
    }
    ValueSlider {
        objectName: "colourLightness"
        width: parent.width
        // Black would have no hue to go back to.
        from: 0.3
        to: 1
        tint: root.color
        onMoved: root.choose(Math.max(0, root.color.hsvHue), root.color.hsvSaturation, value)

        Binding on value { value: root.color.hsvValue }
    }
}
