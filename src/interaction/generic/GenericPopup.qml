import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Ui

// A panel over the middle of the table, beside which the seats stay in sight. Its lines scroll. Its owner answers
// `closed`, which the button and the back key both send.
PromptCard {
    id: root

    default property alias fields: pane.content
    property alias timeLeft: time.text

    signal closed

    // Brings a line into view, so that no question below is overlooked.
    function follow(line: Item) {
        if (!line)
            return
        glide.to = Math.min(line.y, Math.max(pane.contentY, line.y + line.height - pane.height))
        glide.restart()
    }

    anchors.centerIn: parent
    width: 60 * Theme.step
    onVisibleChanged: {
        glide.stop()
        pane.contentY = 0
    }
    resources: BackHandler { onBack: root.closed() }

    NumberAnimation { id: glide; target: pane; property: "contentY"; duration: Theme.quick; easing.type: Theme.easing }
    PlainLabel { id: time; objectName: "timeLeft"; width: parent.width; visible: text !== ""; size: Theme.remarkSize; color: root.tint }
    ScrollPane {
        id: pane
        objectName: "popupLines"
        width: parent.width
        height: Math.min(contentHeight, (root.parent?.height ?? 0) * 0.4)

        MoreBelow { view: pane }
    }
}
