import QtQuick
import Dravelin.Media
import Dravelin.Table
import Dravelin.Ui

// One message of a chat, in a bubble that is at most four fifths as wide as the row.
Item {
    id: root

    width: parent?.width ?? 0
    height: bubble.height

    DynamicChatItem {
        avatarImage: avatar
        senderNameText: sender
        messageText: message
        dateText: date
        imgBG: bubble
        colorMe: Qt.tint(Theme.raised, Theme.faded(Theme.accent, 0.2))
        colorOther: Theme.raised
    }
    DeliveredPicture { id: avatar; fallback: Placeholders.avatar; anchors.left: parent.left; width: 7 * Theme.step; height: width }
    Rectangle {
        id: bubble
        anchors { left: avatar.right; leftMargin: Theme.step }
        width: Math.min(0.8 * root.width,
                        Math.max(message.implicitWidth, sender.implicitWidth + date.width + Theme.gap) + 2 * Theme.gap + Theme.line)
        height: message.y + message.height + Theme.step
        radius: Theme.radius

        PlainLabel {
            id: sender
            anchors { left: parent.left; right: date.left; top: parent.top; leftMargin: Theme.gap; topMargin: Theme.step }
            size: Theme.remarkSize
            bold: true
            color: Theme.accent
        }
        PlainLabel {
            id: date
            anchors { right: parent.right; rightMargin: Theme.gap; baseline: sender.baseline }
            size: Theme.remarkSize
            quiet: true
        }
        Paragraph {
            id: message
            anchors { left: parent.left; right: parent.right; top: sender.bottom; leftMargin: Theme.gap; rightMargin: Theme.gap }
        }
    }
}
