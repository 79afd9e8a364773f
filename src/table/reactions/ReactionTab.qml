import QtQuick
import Dravelin.Media
import Dravelin.Ui

// The tab of a sticker pack, with its cover, or of the emoji.
PlainButton {
    id: root

    property int pack
    property bool chosen
    property bool locked

    width: Theme.touch
    height: width
    scale: down ? 0.97 : 1

    background: Rectangle {
        radius: Theme.radius
        color: root.chosen ? Theme.faded(Theme.accent, 0.16) : root.down ? Theme.outline : Theme.raised
        border { width: root.chosen ? Theme.line : 0; color: Theme.accent }
    }

    Icon {
        anchors.centerIn: parent
        visible: root.pack === 0
        name: "mood"
        size: 1.4 * Theme.iconSize
        color: root.chosen ? Theme.accent : Theme.quietText
    }
    DeliveredPicture {
        anchors { fill: parent; margins: 1.5 * Theme.step }
        key: root.pack ? "sticker-pack/" + root.pack : ""
        tellsFailures: false
        opacity: root.locked ? Theme.disabledOpacity : 1
    }
    LockMark { visible: root.locked }
}
