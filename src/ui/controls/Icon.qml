import QtQuick
import Dravelin.Ui

// A glyph of the icon font, which turns the name into the picture by a ligature.
Item {
    id: root

    property string name
    property real size: Theme.iconSize
    property color color: Theme.text

    implicitWidth: size
    implicitHeight: size

    Text {
        text: root.name
        textFormat: Text.PlainText
        color: root.color
        font.family: Theme.iconFont
        // One size for all, since each is a font of its own to load.
        font.pixelSize: Theme.iconSize
        transformOrigin: Item.TopLeft
        scale: root.size / Theme.iconSize
    }
}
