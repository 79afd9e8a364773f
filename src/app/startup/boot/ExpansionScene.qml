import QtQuick
import Dravelin.Menu
import Dravelin.Startup
import Dravelin.Ui

NightSky {
    ObbDownloader { progressUI: progress; progressBar: bar; progressText: detail }

    GameTitle { id: title; anchors { verticalCenter: parent.verticalCenter; verticalCenterOffset: -2 * Theme.touch } }
    Column {
        id: progress
        anchors { top: title.bottom; topMargin: Theme.touch; horizontalCenter: parent.horizontalCenter }
        visible: false
        spacing: Theme.gap

        ProgressLine { id: bar; width: 5 * Theme.touch }
        PlainLabel { id: detail; width: bar.width; centered: true }
    }
}
