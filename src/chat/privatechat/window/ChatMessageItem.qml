import QtQuick
import Dravelin.Chat
import Dravelin.Media
import Dravelin.Ui

// One message of a private conversation. Nothing in it is read as markup; a tap asks for what can be done with it.
Item {
    id: root

    required property UlmarChatTheme theme
    property string markedKey
    readonly property color quietInk: row.outgoing ? theme.outgoingMuted : theme.messageMuted
    readonly property bool isMedia: row.emoji >= 0 || row.sticker !== ""
    readonly property string missing: "تصویر دریافت نشد."

    signal tapped(string key)
    signal moreAsked(string key)

    // An item without a height is left out of the column also where this is never seen, and only measured.
    implicitHeight: bubble.implicitHeight

    ChatMessageRow { id: row }
    SocialRowButton { anchors.fill: parent; subject: row.key; onClicked: root.tapped(row.key) }
    UlmarChatBubbleLayout {
        id: bubble
        width: parent.width
        theme: root.theme
        outgoing: row.outgoing
        isMarked: root.markedKey !== "" && root.markedKey === row.key
        bodyWidth: Math.ceil(Math.max(root.isMedia ? picture.height : body.contentWidth, foot.implicitWidth))

        Paragraph {
            id: body
            objectName: "body"
            anchors.left: parent.left
            width: bubble.textWidth
            visible: !root.isMedia
            text: row.body !== "" ? row.body : row.mediaStatus
            color: root.theme.text
        }
        ChatChip {
            objectName: "readOn"
            anchors.left: parent.left
            height: row.isCut ? implicitHeight : 0
            visible: row.isCut
            theme: root.theme
            text: "ادامهٔ پیام"
            onClicked: root.moreAsked(row.key)
        }
        Item {
            id: picture
            width: parent.width
            height: root.isMedia ? 3 * Theme.touch : 0

            Loader {
                anchors.fill: parent
                active: row.sticker !== ""
                sourceComponent: DeliveredPicture {
                    id: delivered
                    key: row.sticker
                    tellsFailures: false

                    PlainLabel { anchors.fill: parent; visible: delivered.catalog.hasFailed; text: root.missing; color: root.theme.text }
                }
            }
            Loader {
                anchors.fill: parent
                active: row.emoji >= 0
                sourceComponent: Item {
                    LoopingEmoji { id: playing; emoji: row.emoji; root: stage }
                    Item { id: stage; anchors.fill: parent }
                    PlainLabel { anchors.fill: parent; visible: playing.hasFailed; text: root.missing; color: root.theme.text }
                }
            }
        }
        Row {
            id: foot
            spacing: Theme.step

            PlainLabel { text: row.time; size: Theme.remarkSize; color: root.quietInk }
            UlmarChatIcon {
                objectName: "ticks"
                width: Theme.textSize
                height: width
                visible: row.hasTicks
                kind: row.hasArrived ? UlmarChatIcon.DoubleCheck : UlmarChatIcon.Check
                // The window's own accent is lost on its dark bubbles.
                color: !row.isRead ? root.quietInk : root.theme.isDark ? Theme.accent : root.theme.accent
            }
            PlainLabel {
                visible: text !== ""
                text: row.isFailed ? "ارسال نشد" : row.isQueued ? "در صف ارسال" : row.isEdited ? "ویرایش‌شده" : ""
                size: Theme.remarkSize
                color: row.isFailed ? root.theme.error : root.quietInk
            }
        }
    }
}
