import QtQuick
import Dravelin.Ui

// Tells which side has won, in that side's colour.
Item {
    id: root

    property alias text: heading.text
    property alias emblem: icon.name
    property color tint

    anchors.fill: parent
    visible: false

    Entrance { id: entrance }
    Rectangle {
        anchors.fill: parent
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.faded(root.tint, 0.34) }
            GradientStop { position: 1; color: Theme.faded(root.tint, 0) }
        }
    }
    Item {
        id: medal
        anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: Theme.margin + Theme.step }
        width: 14 * Theme.step
        height: width
        scale: 0.6 + 0.4 * entrance.progress

        Repeater {
            model: 3

            Rectangle {
                required property int index

                anchors { fill: parent; margins: -index * 1.5 * Theme.step }
                radius: width / 2
                color: Theme.faded(root.tint, index === 0 ? 1 : 0.16)
            }
        }
        Icon { id: icon; anchors.centerIn: parent; size: 9 * Theme.step; color: Theme.accentText }
    }
    Repeater {
        model: [-3, -2, -1, 1, 2, 3]

        Icon {
            required property int modelData
            readonly property int distance: Math.abs(modelData)

            anchors { centerIn: medal; horizontalCenterOffset: Math.sign(modelData) * (distance + 1.2) * 8 * Theme.step * entrance.progress }
            name: "star"
            size: (7 - 1.5 * distance) * Theme.step
            color: Theme.faded(Theme.cup, 1.2 - 0.25 * distance)
        }
    }
    FittedLabel {
        id: heading
        anchors { left: parent.left; right: parent.right; top: medal.bottom; topMargin: 3 * Theme.step }
        size: Theme.titleSize
        leastSize: Theme.headingSize
        bold: true
        centered: true
        color: root.tint
    }
}
