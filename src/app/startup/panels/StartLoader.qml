import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Shell
import Dravelin.Ui

Splash {
    id: root

    References {
        target: UIManager.instance
        property Item panelStartLoader: root
        property Item txtVersopnPanelStartLoader: version
        property Item txtDetailPanelStartLoader: detail
        property Item sliderPanelStartLoader: progress
    }
    InputBlocker {}
    BackHandler {}
    EntryDownloadProgressView { downloadSlider: download }

    Column {
        anchors { top: root.title.bottom; topMargin: Theme.touch; horizontalCenter: parent.horizontalCenter }
        spacing: Theme.gap

        ProgressLine {
            id: progress
            objectName: "startProgress"
            width: 5 * Theme.touch

            Behavior on value { enabled: root.visible; NumberAnimation { duration: Theme.calm; easing.type: Theme.easing } }
        }
        PlainLabel { id: detail; width: progress.width; size: Theme.remarkSize; centered: true }
        ProgressLine { id: download; objectName: "downloadProgress"; width: progress.width; tint: Theme.success }
    }
    PlainLabel {
        id: version
        anchors { top: parent.top; topMargin: Theme.margin; horizontalCenter: parent.horizontalCenter }
        size: Theme.remarkSize
        quiet: true
    }
}
