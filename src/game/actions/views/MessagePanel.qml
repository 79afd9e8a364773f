import QtQuick
import Dravelin.Game
import Dravelin.Ui

// The narrator's messages, as high as their texts up to a limit, from which on they scroll.
Item {
    id: root

    readonly property alias controller: message
    readonly property var told: visible ? [message.header, ...message.bodies] : []
    // The whole panel gets no higher than this. Longer messages scroll.
    required property real mostHeight
    readonly property real besideClose: width - column.y - close.width + Theme.gap

    width: parent.width
    height: column.height + 2 * column.y
    visible: false

    PanelMessage { id: message; rows: texts.rows }
    Card { anchors.fill: parent; radius: 3 * Theme.step; border.color: Theme.outline; color: Theme.faded(Theme.panel, 0.94) }
    Column {
        id: column
        anchors { left: parent.left; right: parent.right; margins: y }
        y: 3 * Theme.step
        spacing: Theme.step

        RichLabel {
            objectName: "messageHeader"
            anchors.left: parent.left
            width: root.besideClose
            visible: message.hasHeader
            source: message.header
            isSentence: true
            size: Theme.headingSize
            color: Theme.accent
            bold: true
            wrapMode: Text.Wrap
        }
        FollowingList {
            id: texts
            objectName: "messages"
            anchors.left: parent.left
            width: message.hasHeader ? parent.width : root.besideClose
            mostHeight: Math.max(Theme.touch / 2, root.mostHeight - 2 * column.y - y)
            spacing: 0
            rowTemplate: RichLabel { width: parent?.width ?? 0; isSentence: true; wrapMode: Text.Wrap }
        }
    }
    IconButton {
        id: close
        objectName: "closeMessage"
        anchors { right: parent.right; top: parent.top }
        height: Math.min(Theme.touch, root.height)
        iconName: "close"
        tint: Theme.quietText
        onClicked: message.ResetTextAndHide()
    }
}
