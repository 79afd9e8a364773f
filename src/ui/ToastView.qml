import QtQuick
import Dravelin.Engine
import Dravelin.Ui

// The notice, over the scene and the dialogs that cover it.
Item {
    Toast {
        id: toast
        panel: notice
        txt: message
        bubble: frame
        // A page that opens under the notice has at most two rows of buttons at its foot.
        readonly property real buttonRows: Theme.margin + 2 * (Theme.touch + Theme.gap)
        allowed: Stage.keyboardHeight > 0
                 ? Qt.rect(frame.x, Stage.raised, frame.width, notice.height - Stage.keyboardHeight - Theme.gap)
                 : Qt.rect(frame.x, notice.height / 2, frame.width, notice.height / 2 - buttonRows)
    }

    Item {
        id: notice
        parent: Stage.safeArea
        anchors.fill: parent
        z: 2000
        visible: false

        Entrance { id: entrance }
        InputBlocker { visible: toast.blocksTaps }
        Rectangle {
            id: frame
            x: (parent.width - width) / 2
            y: toast.bottom - height + (1 - entrance.progress) * Theme.gap
            width: message.contentWidth + 2 * Theme.margin
            height: message.height + 2 * Theme.gap
            radius: Math.min(height / 2, 2 * Theme.radius)
            color: Theme.text
            opacity: entrance.progress

            Paragraph {
                id: message
                objectName: "toast"
                anchors.centerIn: parent
                width: notice.width - 4 * Theme.margin
                centered: true
                color: Theme.page
                lineHeight: 1
                maximumLineCount: 6
                elide: Text.ElideRight
            }
        }
    }
}
