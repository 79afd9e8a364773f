import QtQuick
import Dravelin.Game
import Dravelin.Ui

// The narrator's message, as high as its texts.
Item {
    id: root

    readonly property alias controller: message
    readonly property real besideClose: width - column.y - close.width + Theme.gap

    width: parent.width
    height: column.height + 2 * column.y
    visible: false

    PanelMessage { id: message }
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
            size: Theme.headingSize
            color: Theme.accent
            bold: true
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: Theme.remarkSize
        }
        RichLabel {
            anchors.left: parent.left
            width: message.hasHeader ? parent.width : root.besideClose
            source: message.body
            wrapMode: Text.Wrap
            maximumLineCount: 18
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
