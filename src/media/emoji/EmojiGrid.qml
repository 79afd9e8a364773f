import QtQuick
import Dravelin.Media
import Dravelin.Ui

// The cells of the emoji picker; give it a width. An EmojiPickerController on an element around it drives them.
Grid {
    id: grid

    // The numbers of the emoji, a cell each.
    property var emoji: []
    readonly property real cellWidth: (width - (columns - 1) * spacing) / columns
    readonly property real cellHeight: Math.min(cellWidth, 1.25 * Theme.touch)

    function heightOf(rows: int): real { return rows * (cellHeight + spacing) - spacing }

    columns: 4
    spacing: Theme.gap

    Repeater {
        model: grid.emoji

        EmojiCell {
            required property int modelData

            itemId: modelData
            width: grid.cellWidth
            height: grid.cellHeight
        }
    }
}
