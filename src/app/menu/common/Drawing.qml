import QtQuick
import Dravelin.App
import Dravelin.Engine

// An SVG file, drawn with as many pixels as it takes on the screen.
SvgPicture {
    density: Math.ceil(4 * Stage.designArea.scale * Screen.devicePixelRatio) / 4
    fillMode: SvgPicture.Stretch
}
