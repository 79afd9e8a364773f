pragma Singleton
import QtQuick

// The game's one look: dark and calm, with one warm accent. No scene names a colour or a size of its own.
QtObject {
    readonly property color page: "#0F1322"
    readonly property color panel: "#1B2138"
    readonly property color raised: "#283050"
    readonly property color outline: "#3A4470"
    readonly property color scrim: "#CC070912"

    readonly property color text: "#F4F1EA"
    readonly property color quietText: "#A9B0C7"
    readonly property color accent: "#F2B84B"
    readonly property color accentText: page
    readonly property color danger: "#FF7A7A"
    readonly property color success: "#5CD6B0"
    readonly property color deraz: danger
    readonly property color citizen: success
    readonly property color independent: "#B79CFF"
    readonly property color gem: "#6CC4FF"
    readonly property color key: success
    readonly property color cup: accent
    readonly property color silver: "#C5CCE0"
    readonly property color bronze: "#E0A070"

    readonly property int titleSize: 64
    readonly property int headingSize: 44
    readonly property int textSize: 36
    readonly property int remarkSize: 28
    // Text has it by itself; fields would take the desktop's.
    readonly property string textFont: "Noto Sans Arabic UI"
    readonly property string iconFont: "Material Icons"

    readonly property int step: 12
    readonly property int gap: 2 * step
    readonly property int margin: 4 * step
    readonly property int radius: 24
    readonly property int line: 3
    readonly property int touch: 132
    readonly property int iconSize: 60

    readonly property int quick: 150
    readonly property int calm: 250
    readonly property int easing: Easing.OutCubic
    readonly property real disabledOpacity: 0.4

    function faded(colour: color, alpha: real): color {
        return Qt.rgba(colour.r, colour.g, colour.b, alpha)
    }
}
