import QtQuick
import Dravelin.Ui

// One message in a chat: a bubble at its writer's side, as wide as its text needs. Its children stand in a column.
Item {
    id: root

    required property UlmarChatTheme theme
    default property alias content: column.data
    property bool outgoing: false
    // The width of its longest line.
    property real bodyWidth: 0
    // A picture or a link takes all the width there is for a bubble.
    property bool isWide: false
    property real maximumWidth: 0.82
    property real padding: Theme.step
    property bool isMarked: false

    readonly property real widest: Math.max(160, maximumWidth * Math.max(160, width - 2 * padding))
    // For a text that wraps, from the bubble's right edge: were it as wide as the bubble, each would wait for the other.
    readonly property real textWidth: widest - 2 * column.x

    implicitHeight: bubble.height + padding

    Rectangle {
        id: bubble

        // Mirroring leaves x alone: the player's own messages stand on the right.
        x: root.outgoing ? root.width - root.padding - width : root.padding
        y: root.padding / 2
        width: root.isWide ? root.widest
                           : Math.min(root.widest, Math.max(root.bodyWidth + 2 * column.x, Math.min(240, root.widest)))
        height: Math.max(68, column.height + 2 * column.y)
        radius: Theme.radius
        color: root.outgoing ? root.theme.outgoing : root.theme.incoming
        border { width: root.isMarked ? 2 * Theme.line : 0; color: root.theme.text }

        Column {
            id: column
            x: 23
            y: Theme.step
            width: parent.width - 2 * x
            spacing: Theme.step / 2
        }
    }
}
