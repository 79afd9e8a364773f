import QtQuick
import Dravelin.Game
import Dravelin.Ui

// The frame of every panel that the board opens. Its controller goes into `resources`, or is its `prompt` and counts
// down in the corner, where one that is `closable` has a button for it. Its `remarks` stand below the title, its lines in
// a column, and its `buttons` in a row below them.
Item {
    id: root

    default property alias content: lines.data
    property alias buttons: buttonRow.data
    property alias title: heading.text
    property alias iconName: badge.name
    property alias remarks: texts.data
    property bool closable: false
    // Whether it wants an answer of the player, or only tells something.
    property bool asks: true
    property color tint: Theme.accent
    property var prompt
    // How high it is around its lines.
    readonly property real frameHeight: 2 * column.y + header.height + column.spacing
                                        + (buttonRow.height > 0 ? buttonRow.height + column.spacing : 0)

    signal closed

    width: parent.width
    height: column.height + 2 * column.y
    visible: false
    onPromptChanged: prompt.txtTime = countdown
    onVisibleChanged: TableSight.instance.SetPanel(root, visible, asks)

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
            y: Theme.gap
            width: parent.width - 2 * x
            spacing: Theme.step

            Item {
                id: header
                width: parent.width
                height: Math.max(badge.height, texts.height, root.closable ? close.height - column.y : 0)

                IconBadge {
                    id: badge
                    anchors { left: parent.left; verticalCenter: parent.verticalCenter }
                    width: name ? size : 0
                    size: 5 * Theme.step
                    color: root.tint
                }
                Column {
                    id: texts
                    anchors {
                        left: badge.right; leftMargin: badge.name ? Theme.step : 0
                        right: root.closable ? close.left : countdown.left; rightMargin: root.closable ? 0 : Theme.step
                        verticalCenter: parent.verticalCenter
                    }

                    Heading { id: heading; width: parent.width; wrapMode: Text.Wrap; maximumLineCount: 3 }
                }
                NumberDisc {
                    id: countdown
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    width: root.prompt ? 6 * Theme.step : 0
                    visible: !!root.prompt
                    tint: root.tint
                    hollow: true
                }
                // Most panels are closed by an answer, and go without.
                Loader {
                    id: close
                    anchors { right: parent.right; top: parent.top; rightMargin: -column.x; topMargin: -column.y }
                    active: root.closable
                    sourceComponent: IconButton {
                        objectName: "closePanel"
                        iconName: "close"
                        tint: Theme.quietText
                        onClicked: root.closed()
                    }
                }
            }
            Column { id: lines; width: parent.width; spacing: Theme.step }
            EvenRow { id: buttonRow; width: parent.width; spacing: Theme.step }
        }
    }
}
