import QtQuick
import Dravelin.Ui

// What the room's owner tells everybody in the lobby.
Card {
    property alias text: message.text

    objectName: "pinnedMessage"
    width: parent ? parent.width : 0
    height: message.height + 2 * Theme.step
    visible: text !== ""
    border.color: Theme.accent

    Icon {
        id: pin
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        name: "push_pin"; size: Theme.textSize; color: Theme.accent
    }
    Paragraph {
        id: message
        anchors { left: pin.right; right: parent.right; verticalCenter: parent.verticalCenter; margins: Theme.step }
        maximumLineCount: 3
        size: Theme.remarkSize
    }
}
