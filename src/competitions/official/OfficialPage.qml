import QtQuick
import Dravelin.Competitions
import Dravelin.Results
import Dravelin.Ui

// The official competitions to choose from, or the ranking of one.
TitledPage {
    readonly property alias panel: official

    visible: false
    resources: OfficialPanel { id: official }
    title: official.title
    onBack: official.Close()
    actions: IconButton {
        objectName: "refreshOfficial"; iconName: "refresh"; filled: true; enabled: !official.pages.loading
        onClicked: official.pages.Refresh()
    }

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
                        enabled: !official.pages.loading
                        onClicked: official.Switch(index === 1)
                    }
                }
            }
        }
    }
    ListFaces {
        anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: foot.top; topMargin: Theme.gap; bottomMargin: Theme.gap }
        count: list.count
        pages: official.pages
        emptyIcon: "emoji_events"
        loadingText: official.pages.status

        ScrollList {
            id: list
            objectName: "officialRows"
            anchors.fill: parent
            spacing: Theme.step
            model: official.rows
            delegate: ResultRowView { onClicked: official.Select(record.id) }
            footer: ListEnd { width: list.width; count: list.count; pages: official.pages }
        }
    }
    Column {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width
        spacing: Theme.step

        Paragraph {
            width: parent.width; visible: text !== "" && list.count > 0 && !official.pages.canRetry
            text: official.pages.status; size: Theme.remarkSize; centered: true
        }
        Paragraph {
            objectName: "officialSummary"; width: parent.width; visible: text !== ""
            text: official.summary; size: Theme.remarkSize; quiet: true; centered: true
        }
    }
}
