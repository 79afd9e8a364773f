import QtQuick
import Dravelin.App
import Dravelin.Ui

Splash {
    id: root

    ObbDownloader { progressUI: progress; progressBar: bar; progressText: detail }

    Column {
        id: progress
        anchors { top: root.title.bottom; topMargin: Theme.touch; horizontalCenter: parent.horizontalCenter }
        visible: false
        spacing: Theme.gap

        ProgressLine { id: bar; width: 5 * Theme.touch }
        PlainLabel { id: detail; width: bar.width; centered: true }
    }
}
