import QtQuick
import Dravelin.Engine
import Dravelin.Ui

// The notice, over the scene and the dialogs that cover it. It stands below a page's head, where there is neither a
// keyboard nor what a page or dialog is finished with.
Item {
    Toast {
        id: toast
        panel: notice
        txt: message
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
            y: Stage.raised + Theme.head + entrance.progress * Theme.step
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
