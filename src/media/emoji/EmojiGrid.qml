import QtQuick
import Dravelin.Media
import Dravelin.Ui

// The cells of the emoji picker; give it a width. An EmojiPickerController on an element around it drives them.
Grid {
    id: grid

    property int emojiCount: 16

    columns: 4
    spacing: Theme.gap

    Repeater {
        model: grid.emojiCount

        EmojiCell {
            required property int index

            itemId: index
            width: (grid.width - (grid.columns - 1) * grid.spacing) / grid.columns
            height: Math.min(width, 1.25 * Theme.touch)
        }
    }
}
