import QtQuick
import Dravelin.Ui

// A picture and one sentence where there is nothing else to show, and perhaps a way on.
Column {
    id: root

    property string iconName: "inbox"
    property alias text: sentence.text
    property alias actionText: action.text
    property color tint: Theme.accent
    property color ink: Theme.quietText

    signal triggered

    width: parent ? parent.width : 0
    spacing: 3 * Theme.step

    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 26 * Theme.step
        height: width
        radius: width / 2
        color: Theme.faded(root.tint, 0.05)

        IconBadge { anchors.centerIn: parent; size: 19 * Theme.step; name: root.iconName; color: root.tint }
        Icon { x: Theme.step; y: Theme.gap; name: "auto_awesome"; size: Theme.margin; color: Theme.faded(root.tint, 0.6) }
        Icon {
            x: parent.width - 3 * Theme.step
            y: parent.height - 6 * Theme.step
            name: "star"
            size: Theme.remarkSize
            color: Theme.faded(root.tint, 0.4)
        }
    }
    Paragraph {
        id: sentence
        width: parent.width
        leftPadding: Theme.margin
        rightPadding: Theme.margin
        centered: true
        color: root.ink
    }
    QuietButton {
        id: action
        anchors.horizontalCenter: parent.horizontalCenter
        visible: text !== ""
        onClicked: root.triggered()
    }
}
