import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Ui

// A panel between the seats, so that the player sees every one of them while choosing. What does not fit there scrolls: the
// question first, since the answers matter more. Its owner answers `closed`, which the button and the back key both send.
PromptCard {
    id: root

    default property alias fields: pane.content
    property alias question: body.text
    property alias timeLeft: time.text
    readonly property rect clearing: GamePlayManager.instance.clearing
    // What the answers may take. A long question keeps two lines.
    readonly property real room: clearing.height - frameHeight
                                 - (question ? Math.min(body.height, 8.5 * Theme.step) + Theme.step : 0)

    // Brings a line into view, so that no question below is overlooked.
    function follow(line: Item) {
        if (!line)
            return
        glide.to = Math.min(line.y, Math.max(pane.contentY, line.y + line.height - pane.height))
        glide.restart()
    }

    x: clearing.x
    y: clearing.y + (clearing.height - height) / 2
    width: clearing.width
    closable: true
    remarks: PlainLabel { id: time; objectName: "timeLeft"; width: parent.width; visible: text !== ""; size: Theme.remarkSize; color: root.tint }
    onVisibleChanged: {
        glide.stop()
        pane.contentY = 0
        questionView.contentY = 0
    }
    resources: BackHandler { onBack: root.closed() }

    NumberAnimation { id: glide; target: pane; property: "contentY"; duration: Theme.quick; easing.type: Theme.easing }
    ScrollArea {
        id: questionView
        objectName: "question"
        width: parent.width
        height: Math.min(contentHeight, root.clearing.height - root.frameHeight - pane.height - Theme.step)
        visible: root.question !== ""
        contentHeight: body.height

        Paragraph { id: body; width: parent.width }
        MoreBelow { view: questionView }
    }
    ScrollPane {
        id: pane
        objectName: "popupLines"
        width: parent.width
        height: Math.min(contentHeight, root.room)
        spacing: Theme.step

        MoreBelow { view: pane }
    }
}
