import QtQuick
import Dravelin.App
import Dravelin.Ui

// The picture behind a progress bar of the start.
NightSky {
    readonly property alias title: gameTitle

    GameTitle { id: gameTitle; anchors { verticalCenter: parent.verticalCenter; verticalCenterOffset: -2 * Theme.touch } }
}
