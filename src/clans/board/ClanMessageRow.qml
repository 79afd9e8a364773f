import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

// A message of the board in its bubble, over the first of a day with that day. A tap asks for what can be done with it.
Item {
    id: root

    required property UlmarChatTheme theme
    readonly property color quietInk: row.outgoing ? theme.outgoingMuted : theme.messageMuted

    signal tapped(int id)

    // An item without a height is left out of the column also where this is never seen, and only measured.
    implicitHeight: day.height + (row.isSystem ? notice.height + 2 * Theme.step : bubble.implicitHeight)

    ClanChatDarkMessage { id: row }
    SocialRowButton {
        anchors { fill: parent; topMargin: day.height }
        subject: row.id
        onClicked: root.tapped(row.id)
    }
    Item {
        id: day
        width: parent.width
        height: row.day ? 5 * Theme.step : 0

        Rectangle {
            anchors.centerIn: parent
            width: dayLabel.implicitWidth + 2 * Theme.gap
            height: dayLabel.implicitHeight + Theme.step
            radius: height / 2
            color: root.theme.header
            visible: row.day !== ""

            PlainLabel { id: dayLabel; anchors.centerIn: parent; text: row.day; size: Theme.remarkSize; color: root.theme.headerMuted }
        }
    }
    Rectangle {
        id: notice
        anchors { horizontalCenter: parent.horizontalCenter; top: day.bottom; topMargin: Theme.step }
        width: Math.min(0.92 * root.width, Math.max(noticeText.implicitWidth, noticeFoot.implicitWidth) + 2 * Theme.gap)
        height: noticeText.height + noticeFoot.height + 2 * Theme.step
        radius: Theme.radius
        color: root.theme.header
        visible: row.isSystem

        RichLabel {
            id: noticeText
            anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.step }
            source: row.isSystem ? row.text : ""
            wrapMode: Text.Wrap
            centered: true
            size: Theme.remarkSize
            color: root.theme.text
        }
        PlainLabel {
            id: noticeFoot
            anchors { left: parent.left; right: parent.right; top: noticeText.bottom; margins: Theme.step; topMargin: 0 }
            height: text === "" ? 0 : implicitHeight
            text: row.isSystem ? [row.reactions, row.time].filter(part => part !== "").join("  •  ") : ""
            size: Theme.remarkSize
            centered: true
            color: root.theme.headerMuted
        }
    }
    // Mirroring leaves x alone: others stand on the left, beside their avatars.
    PlayerAvatar {
        id: avatar
        x: Theme.step
        anchors { bottom: parent.bottom; bottomMargin: Theme.step }
        width: 6 * Theme.step
        visible: row.avatar !== ""
        key: row.avatar
        tellsFailures: false
    }
    UlmarChatBubbleLayout {
        id: bubble
        x: 7 * Theme.step
        y: day.height
        width: parent.width - x
        visible: !row.isSystem
        theme: root.theme
        outgoing: row.outgoing
        bodyWidth: Math.ceil(Math.max(sender.implicitWidth, body.contentWidth, reactions.implicitWidth, foot.implicitWidth))

        RichLabel {
            id: sender
            width: parent.width
            height: source === "" ? 0 : implicitHeight
            source: row.sender
            size: Theme.remarkSize
            bold: true
            color: Theme.accent
        }
        RichLabel {
            id: body
            objectName: "body"
            anchors.left: parent.left
            width: bubble.textWidth
            source: row.isSystem ? "" : row.text
            wrapMode: Text.Wrap
            color: root.theme.text
        }
        PlainLabel {
            id: reactions
            width: parent.width
            height: text === "" ? 0 : implicitHeight
            text: row.reactions
            size: Theme.remarkSize
            color: root.quietInk
        }
        Row {
            id: foot
            spacing: Theme.step

            PlainLabel { text: row.time; size: Theme.remarkSize; color: root.quietInk }
            UlmarChatIcon { width: Theme.textSize; height: width; visible: row.outgoing; kind: UlmarChatIcon.Check; color: root.quietInk }
        }
    }
}
