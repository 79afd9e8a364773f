import QtQuick
import Dravelin.App
import Dravelin.Ui

// The town at night, which stands behind everything outside a room.
Rectangle {
    anchors.fill: parent
    gradient: Gradient {
        GradientStop { position: 0; color: Theme.page }
        GradientStop { position: 0.85; color: Theme.outline }
    }

    Drawing { width: parent.width; height: width / 1.8; source: "stars.svg" }
    Drawing { anchors.bottom: parent.bottom; width: parent.width; height: width / 1.8; source: "skyline.svg" }
}
