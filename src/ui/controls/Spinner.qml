import QtQuick
import Dravelin.Ui

Item {
    id: root

    property real size: 8 * Theme.step
    property color color: Theme.accent
    readonly property int dots: 8

    implicitWidth: size
    implicitHeight: size

    Item {
        anchors.centerIn: parent

        Repeater {
            model: root.dots

            Rectangle {
                required property int index
                readonly property real share: (index + 1) / root.dots

                width: root.size * (0.11 + 0.1 * share)
                height: width
                x: root.size * 0.39 * Math.cos(2 * Math.PI * share) - width / 2
                y: root.size * 0.39 * Math.sin(2 * Math.PI * share) - width / 2
                radius: width / 2
                color: root.color
                opacity: 0.15 + 0.85 * share
            }
        }
        NumberAnimation on rotation {
            running: root.visible
            from: 0
            to: 360
            duration: 1000
            loops: Animation.Infinite
        }
    }
}
