import QtQuick
import Dravelin.Chat
import Dravelin.Ui

// One message of the conversation with the assistant. Nothing in it is read as markup.
Item {
    id: root

    required property UlmarChatTheme theme
    readonly property bool outgoing: row.delivery !== UlmarChatMessageItem.NotOurs
    readonly property bool failed: row.delivery >= UlmarChatMessageItem.Refused
    readonly property color quietInk: outgoing ? theme.outgoingMuted : theme.messageMuted

    width: parent?.width ?? 0
    implicitHeight: bubble.implicitHeight

    UlmarChatMessageItem { id: row }
    UlmarChatBubbleLayout {
        id: bubble
        width: parent.width
        theme: root.theme
        outgoing: root.outgoing
        isWide: row.imageStatus !== "" || row.link !== ""
        bodyWidth: Math.max(body.contentWidth, foot.besideDelivery + delivery.implicitWidth)

        PlainLabel {
            width: parent.width
            visible: !root.outgoing
            text: row.sender
            size: Theme.remarkSize
            bold: true
            color: root.theme.accent
        }
        Loader {
            width: parent.width
            active: row.imageStatus !== ""
            visible: active
            sourceComponent: MessagePicture { message: row; theme: root.theme }
        }
        Paragraph {
            id: body
            objectName: "body"
            anchors.left: parent.left
            width: bubble.textWidth
            visible: text !== ""
            text: row.body
            color: root.theme.text
        }
        Loader {
            width: parent.width
            active: row.link !== ""
            visible: active
            sourceComponent: MessageLink { message: row; theme: root.theme }
        }
        Row {
            id: foot

            readonly property real besideDelivery: time.implicitWidth + (root.outgoing ? ticks.width + 2 * spacing : 0)

            anchors.left: parent.left
            width: bubble.textWidth
            spacing: Theme.step

            PlainLabel { id: time; text: row.time; size: Theme.remarkSize; color: root.quietInk }
            UlmarChatIcon {
                id: ticks
                objectName: "ticks"
                width: Theme.textSize
                height: width
                visible: root.outgoing
                kind: root.failed ? UlmarChatIcon.Error
                    : row.delivery === UlmarChatMessageItem.Answered ? UlmarChatIcon.DoubleCheck : UlmarChatIcon.Check
                color: root.failed ? root.theme.error : root.quietInk
            }
            Paragraph {
                id: delivery
                width: parent.width - foot.besideDelivery
                visible: root.outgoing
                text: row.deliveryText
                size: Theme.remarkSize
                color: root.quietInk
            }
        }
    }
}
