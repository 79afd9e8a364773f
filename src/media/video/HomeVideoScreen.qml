import QtQuick
import Dravelin.Engine
import Dravelin.Ui

// Where the home clips are shown. The last frame of one stays until the next is ready, and then dissolves into it.
Item {
    readonly property alias display: frame
    readonly property alias dissolve: fade
    readonly property bool hasPicture: frame.hasImage

    function holdLastFrame() {
        lastFrame.image = frame.image
        lastFrame.opacity = 1
        fade.restart()
    }

    function clear() {
        lastFrame.visible = false
    }

    Picture { id: frame; anchors.fill: parent; fillMode: Picture.Crop; mipmap: false }
    Picture { id: lastFrame; anchors.fill: parent; fillMode: Picture.Crop; mipmap: false; opacity: 0 }
    NumberAnimation { id: fade; target: lastFrame; property: "opacity"; to: 0; duration: 3 * Theme.calm }
}
