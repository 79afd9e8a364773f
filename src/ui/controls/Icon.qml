import QtQuick
import Dravelin.Ui

// A glyph of the icon font, which turns the name into the picture by a ligature.
Item {
    property alias name: glyph.text
    property alias color: glyph.color
    property real size: Theme.iconSize

    implicitWidth: size
    implicitHeight: size

    Text {
        id: glyph
        textFormat: Text.PlainText
        color: Theme.text
        font.family: Theme.iconFont
        // One size for all, since each is a font of its own to load.
        font.pixelSize: Theme.iconSize
        transformOrigin: Item.TopLeft
        scale: parent.size / Theme.iconSize
    }
}
