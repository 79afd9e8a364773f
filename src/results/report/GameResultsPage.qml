import QtQuick
import Dravelin.Results
import Dravelin.Ui

// The scores of one finished game, or the list of those before it.
TitledPage {
    id: root

    readonly property alias panel: panel
    readonly property bool isHistory: panel.view === GameResultsPanel.History

    visible: false
    resources: GameResultsPanel { id: panel }
    title: root.isHistory ? "تاریخچهٔ نتیجه‌های من" : "نتیجه و امتیاز بازی"
    onBack: panel.Close()
    actions: [
        IconButton { objectName: "resultsHistory"; iconName: "history"; filled: true; visible: !root.isHistory; onClicked: panel.ShowHistory() },
        IconButton { objectName: "refreshResults"; iconName: "refresh"; filled: true; enabled: !panel.busy; onClicked: panel.Refresh() }
    ]

    Column {
        id: head
        width: parent.width
        spacing: Theme.step

        PlainLabel {
            width: parent.width; visible: text !== ""; text: panel.subtitle
            bold: !root.isHistory; color: root.isHistory ? Theme.quietText : Theme.accent
        }
        SegmentTrack {
            width: parent.width
            visible: !root.isHistory

            Row {
                anchors.fill: parent

                Repeater {
                    model: ["جدول امتیاز", "امتیاز من", "آمار من"]

                    Segment {
                        required property int index
                        required property string modelData

                        objectName: "resultsTab" + index
                        width: parent.width / 3
                        height: parent.height
                        text: modelData
                        chosen: index === panel.view
                        enabled: !panel.busy && (index === GameResultsPanel.Board || !panel.isOutsider)
                        onClicked: panel.ShowTab(index)
                    }
                }
            }
        }
        PlainLabel {
            readonly property bool isTotal: panel.view === GameResultsPanel.Score

            width: parent.width
            visible: text !== ""
            text: panel.summary
            size: isTotal ? Theme.textSize : Theme.remarkSize
            quiet: !isTotal
        }
    }
    ListFaces {
        anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: foot.top; topMargin: Theme.gap; bottomMargin: Theme.gap }
        count: list.count
        loading: panel.busy
        error: panel.failed ? panel.status : ""
        emptyIcon: root.isHistory ? "history" : "leaderboard"
        emptyText: panel.status
        loadingText: panel.status
        onRetry: panel.Refresh()

        ScrollList {
            id: list
            objectName: "resultRows"
            anchors.fill: parent
            spacing: Theme.step
            model: panel.rows
            delegate: ResultRowView { onClicked: panel.Select(record.id) }
        }
    }
    Column {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width
        spacing: Theme.step

        Paragraph { width: parent.width; visible: text !== "" && list.count > 0; text: panel.status; size: Theme.remarkSize; quiet: true; centered: true }
        MainButton {
            objectName: "rateGame"; width: parent.width; visible: panel.canRate
            enabled: !panel.busy; text: "ثبت رضایت از بازی"; iconName: "star"
            onClicked: panel.Rate()
        }
        QuietButton {
            objectName: "olderResults"; width: parent.width; visible: root.isHistory && panel.hasOlder
            enabled: !panel.busy; text: "بازی‌های قدیمی‌تر"
            onClicked: panel.ShowOlder()
        }
    }
}
