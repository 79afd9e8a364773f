import QtQuick
import Dravelin.Ui

// A caption over its options, of which `perLine` share a line. Where they would be higher than the `room`, more do, as far
// as their words allow, and then the lines are a little lower.
Column {
    id: root

    default property alias delegate: repeater.delegate
    property alias caption: label.text
    // Each with a `text` and an `imageId`.
    property var options: []
    property int perLine: 1
    property real room
    // With the gap that each line has below it.
    readonly property real roomForLines: room - (caption ? label.height + spacing : 0) + spacing
    readonly property real optionWidth: (width + spacing) / grid.columns - spacing
    // In a line of three, a player's number stands below the word.
    readonly property real optionPadding: grid.columns < 3 ? Theme.step : Math.floor((optionWidth - longestWord.contentWidth) / 2) - 1
    readonly property real optionHeight: {
        const lines = Math.ceil(options.length / grid.columns)
        return Math.max(0.8 * Theme.touch, Math.min(Theme.touch, Math.floor(roomForLines / lines - spacing)))
    }

    width: parent?.width ?? 0
    spacing: Theme.step

    PlainLabel { id: label; width: parent.width; visible: text !== ""; quiet: true; wrapMode: Text.Wrap; maximumLineCount: 4 }
    PlainLabel {
        id: longestWord
        visible: false
        text: root.options.map(option => option.text).join(" ").replace(/\s+/g, "\n")
        bold: true
        wrapMode: Text.WordWrap
    }
    Grid {
        id: grid

        readonly property real leastWidth: longestWord.contentWidth + 2 * Theme.step
                                           + (root.options.some(option => option.imageId >= 0) ? 10 * Theme.step : 0)
        readonly property int most: Math.min(3, (width + spacing) / (leastWidth + spacing))
        readonly property int needed: Math.ceil(root.options.length * (Theme.touch + spacing) / root.roomForLines)

        width: parent.width
        columns: Math.max(1, Math.min(most, Math.max(root.perLine, needed)))
        spacing: root.spacing
        verticalItemAlignment: Grid.AlignVCenter

        Repeater { id: repeater; model: root.options }
    }
}
