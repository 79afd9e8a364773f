import QtQuick
import Dravelin.Startup
import Dravelin.Ui

// The first frame: as little as can be drawn, while the sound output settles and the main scene is put together.
Rectangle {
    anchors.fill: parent
    color: Theme.page

    AudioSettingsSetter {}
}
