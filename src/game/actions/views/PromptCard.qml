import QtQuick
import Dravelin.Game
import Dravelin.Ui

// The frame of every panel that the board opens. Its controller goes into `resources`, or is its `prompt` and counts
// down in the corner. Its lines stand in a column, and its `buttons` in a row below them.
Item {
    id: root

    default property alias content: lines.data
    property alias buttons: buttonRow.data
    property alias title: heading.text
    property alias iconName: badge.name
    property color tint: Theme.accent
    property var prompt

    width: parent.width
    height: column.height + 2 * column.y
    visible: false
    onPromptChanged: prompt.txtTime = countdown

    Entrance { id: entrance }
    Card {
        anchors.fill: parent
        radius: 3 * Theme.step
        border.color: Theme.faded(root.tint, 0.6)
        border.width: Theme.line
        opacity: entrance.progress

        InputBlocker {}
        Column {
            id: column
            x: y
            y: 3 * Theme.step
            width: parent.width - 2 * x
            spacing: Theme.gap

            Item {
                width: parent.width
                height: Math.max(badge.height, heading.height)

                IconBadge { id: badge; anchors { left: parent.left; verticalCenter: parent.verticalCenter } color: root.tint }
                Heading {
                    id: heading
                    anchors { left: badge.right; right: countdown.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }
                    wrapMode: Text.Wrap
                    maximumLineCount: 3
                }
                NumberDisc {
                    id: countdown
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    visible: !!root.prompt
                    tint: root.tint
                    hollow: true
                }
            }
            Column { id: lines; width: parent.width; spacing: Theme.gap }
            EvenRow { id: buttonRow; width: parent.width }
        }
    }
}
