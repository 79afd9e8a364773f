import QtQuick
import Dravelin.Competitions
import Dravelin.Results
import Dravelin.Ui

// The official competitions to choose from, or the ranking of one.
Item {
    id: root

    readonly property alias panel: official

    anchors.fill: parent
    visible: false

    OfficialPanel { id: official }

    TitledPage {
        title: official.title
        onBack: official.Close()
        actions: IconButton { objectName: "refreshOfficial"; iconName: "refresh"; filled: true; enabled: !official.busy; onClicked: official.Load(false) }

        Column {
            id: head
            width: parent.width
            spacing: Theme.gap

            Paragraph { width: parent.width; text: official.subtitle; quiet: true }
            SegmentTrack {
                width: parent.width
                visible: !official.selecting

                Row {
                    anchors.fill: parent

                    Repeater {
                        model: ["رتبه‌بندی", "برندگان"]

                        Segment {
                            required property int index
                            required property string modelData

                            objectName: "officialTab" + index
                            width: parent.width / 2
                            height: parent.height
                            text: modelData
                            chosen: official.winners === (index === 1)
                            enabled: !official.busy
                            onClicked: official.Switch(index === 1)
                        }
                    }
                }
            }
        }
        ListFaces {
            anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: foot.top; topMargin: Theme.gap; bottomMargin: Theme.gap }
            count: list.count
            loading: official.busy
            error: official.failed ? official.status : ""
            emptyIcon: "emoji_events"
            emptyText: official.status
            onRetry: official.Load(false)

            ScrollList {
                id: list
                objectName: "officialRows"
                anchors.fill: parent
                spacing: Theme.step
                model: official.rows
                delegate: ResultRowView { onClicked: official.Select(record.id) }
                footer: Item {
                    width: list.width
                    height: official.canLoadMore ? Theme.touch + Theme.step : 0

                    QuietButton {
                        objectName: "moreOfficial"
                        anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }
                        visible: official.canLoadMore; enabled: !official.busy; text: "بیشتر"
                        onClicked: official.Load(true)
                    }
                }
            }
        }
        Column {
            id: foot
            anchors.bottom: parent.bottom
            width: parent.width
            spacing: Theme.step

            Paragraph { width: parent.width; visible: text !== "" && list.count > 0; text: official.status; size: Theme.remarkSize; centered: true }
            Paragraph {
                objectName: "officialSummary"; width: parent.width; visible: text !== ""
                text: official.summary; size: Theme.remarkSize; quiet: true; centered: true
            }
        }
    }
}
