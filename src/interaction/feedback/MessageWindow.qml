import QtQuick
import Dravelin.Engine
import Dravelin.Interaction
import Dravelin.Ui

// Shows what its `view` is told to, in a window as large as the text needs. It lies over its parent, and leaves what is
// beside the window in play.
Item {
    id: root

    readonly property alias view: message
    readonly property var told: visible ? [message.header, message.body] : []
    property string iconName: "campaign"
    property color tint: Theme.accent
    // Where the window stands between the top of the parent, 0, and its foot, 1.
    property real place: 0.5

    anchors.fill: parent
    visible: false

    // The shown labels are as wide as the window allows, so the window's width cannot be taken from them.
    component Measure: RichLabel { visible: false; isSentence: true; wrapMode: Text.Wrap }

    Measure { id: wholeHeader; source: message.header; size: header.size; bold: true }
    Measure { id: wholeBody; source: message.body }
    InteractionMessageView { id: message }
    BackHandler { enabled: root.enabled; onBack: message.Hide() }
    Entrance { id: entrance }

    Card {
        id: card

        readonly property real besideText: badge.width + close.width + 2 * Theme.gap
        readonly property real wished: Math.max(header.visible ? besideText + wholeHeader.contentWidth : 0,
                                                wholeBody.contentWidth + (header.visible ? 2 * Theme.gap : besideText))

        anchors.horizontalCenter: parent.horizontalCenter
        y: root.place * (parent.height - height)
        width: Math.min(0.94 * parent.width, Math.max(35 * Theme.step, Math.ceil(wished) + 1))
        height: Math.min(0.76 * parent.height, Math.max(close.height, scroll.y + body.height + Theme.gap))
        radius: 3 * Theme.step
        color: Theme.panel
        border.color: Theme.faded(root.tint, 0.6)
        border.width: Theme.line
        opacity: entrance.progress

        InputBlocker {}
        IconBadge {
            id: badge
            anchors { left: parent.left; leftMargin: Theme.gap }
            y: (close.height - height) / 2
            name: root.iconName
            color: root.tint
        }
        RichLabel {
            id: header
            objectName: "messageHeader"
            anchors { left: badge.right; right: close.left; leftMargin: Theme.gap }
            y: Math.max(Theme.gap, (close.height - height) / 2)
            visible: message.header !== ""
            source: message.header
            isSentence: true
            size: Theme.headingSize
            color: root.tint
            bold: true
            wrapMode: Text.Wrap
            maximumLineCount: 4
        }
        ScrollArea {
            id: scroll
            anchors {
                left: header.visible ? parent.left : badge.right
                right: header.visible ? parent.right : close.left
                leftMargin: Theme.gap
                rightMargin: header.visible ? Theme.gap : 0
            }
            y: header.visible ? Math.max(close.height, header.y + header.height + Theme.step)
                              : Math.max(Theme.gap, (close.height - body.height) / 2)
            height: card.height - y - Theme.gap
            contentHeight: body.height

            RichLabel {
                id: body
                objectName: "messageBody"
                width: scroll.width
                source: message.body
                isSentence: true
                wrapMode: Text.Wrap
                onSourceChanged: scroll.contentY = 0
            }
            MoreBelow { view: scroll }
        }
        IconButton {
            id: close
            objectName: "closeMessageWindow"
            anchors { right: parent.right; top: parent.top }
            iconName: "close"
            tint: Theme.quietText
            onClicked: message.Hide()
        }
    }
}
