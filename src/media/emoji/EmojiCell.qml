import QtQuick
import Dravelin.Media
import Dravelin.Ui

// One emoji of the picker: its looping preview on a button, dimmed under a lock while it cannot be sent.
Item {
    id: cell

    property alias itemId: entry.itemId

    EmojiPickerEntry {
        id: entry
        button: tile
        lock: lockMark
        preview: emoji
    }

    DeliveredEmojiView {
        id: emoji
        root: stage
        placeholder: waiting
    }

    PlainButton {
        id: tile
        objectName: "emoji" + cell.itemId
        anchors.fill: parent
        enabled: false

        background: Rectangle {
            radius: Theme.radius
            color: tile.down ? Theme.outline : Theme.raised
        }
    }

    Item {
        id: stage
        anchors.fill: parent
        anchors.margins: Theme.gap
        opacity: tile.enabled ? 1 : Theme.disabledOpacity

        Icon {
            id: waiting
            anchors.centerIn: parent
            name: "mood"
            color: Theme.quietText
        }
    }

    LockMark { id: lockMark }
}
