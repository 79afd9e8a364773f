import QtQuick
import Dravelin.Engine

// An SVG file, drawn with as many pixels as it takes on the screen.
Image {
    readonly property real density: Math.ceil(4 * Stage.designArea.scale * Screen.devicePixelRatio) / 4

    sourceSize: Qt.size(Math.max(1, width * density), Math.max(1, height * density))
}
