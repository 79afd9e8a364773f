import QtQuick
import Dravelin.Menu
import Dravelin.Ui

// The picture that all steps of the start share, so that nothing jumps from one to the next.
NightSky {
    readonly property alias title: gameTitle

    GameTitle { id: gameTitle; anchors { verticalCenter: parent.verticalCenter; verticalCenterOffset: -2 * Theme.touch } }
}
