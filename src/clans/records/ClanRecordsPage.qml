import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// The records of the clan that `window` shows. `panel` opens them.
TitledPage {
    readonly property alias panel: board
    property alias window: board.window

    visible: false
    resources: ClanRecordsPanel { id: board }
    title: board.title
    onBack: board.Hide()
    actions: IconButton { objectName: "refreshRecords"; iconName: "refresh"; filled: true; enabled: !board.pages.loading; onClicked: board.pages.Refresh() }

    // Made when it is first seen, since the clan's page makes this one with it.
    Loader {
        anchors.fill: parent
        active: visible || item
        sourceComponent: Item {
            TabStrip {
                id: tabs

                readonly property var sections: [
                    [ClanRecordsPanel.Achievements, ClanRecordsPanel.Received],
                    [ClanRecordsPanel.Overview, ClanRecordsPanel.Daily, ClanRecordsPanel.Activity]
                ].find(group => group.includes(board.section)) ?? []

                width: parent.width
                height: visible ? implicitHeight : 0
                visible: sections.length > 0
                titles: sections.length === 2 ? ["همه", "دریافت‌شده"] : sections.length === 3 ? ["آمار", "روزانه", "اعضا"] : []
                Binding on currentIndex { value: tabs.sections.indexOf(board.section) }
                onActivated: index => board.OpenRecords(sections[index])
            }
            EvenRow {
                id: ranking
                anchors { top: tabs.bottom; topMargin: visible ? Theme.step : 0 }
                width: parent.width
                height: visible ? implicitHeight : 0
                visible: board.section === ClanRecordsPanel.Activity

                DropDown {
                    objectName: "activityMetric"
                    model: ["بازی و گردانندگی", "تعداد بازی", "تعداد گردانندگی", "زمان بازی", "زمان گردانندگی"]
                    Binding on currentIndex { value: board.metric }
                    onActivated: index => board.RankBy(index, board.period)
                }
                DropDown {
                    objectName: "activityDays"
                    model: ["همهٔ زمان‌ها", "۷ روز اخیر", "۳۰ روز اخیر"]
                    Binding on currentIndex { value: board.period }
                    onActivated: index => board.RankBy(board.metric, index)
                }
            }
            ListFaces {
                anchors { left: parent.left; right: parent.right; top: ranking.bottom; topMargin: Theme.gap }
                anchors.bottom: outcome.visible ? outcome.top : parent.bottom
                count: board.hasCards ? cards.count : lines.count
                pages: board.pages
                loading: board.pages.loading || board.claiming
                emptyIcon: "receipt_long"
                loadingText: board.pages.status

                ClanGrid {
                    id: cards
                    objectName: "recordCards"
                    anchors.fill: parent
                    visible: board.hasCards
                    records: board
                    footer: more
                }
                ScrollList {
                    id: lines
                    objectName: "recordLines"
                    anchors.fill: parent
                    visible: !board.hasCards
                    spacing: Theme.step
                    // A row that was kept while there was no model would not learn of its new record.
                    reuseItems: visible
                    currentIndex: -1
                    model: visible ? board.rows : null
                    delegate: ClanRecordLine { width: lines.width; records: board }
                    footer: more
                }
                Component {
                    id: more

                    ListEnd {
                        width: lines.width
                        count: board.hasCards ? cards.count : lines.count
                        pages: board.pages
                    }
                }
            }
            // What became of a claim.
            Paragraph {
                id: outcome
                objectName: "recordsStatus"
                anchors.bottom: parent.bottom
                width: parent.width
                visible: (cards.count > 0 || lines.count > 0) && text !== "" && !board.pages.loading && !board.pages.canRetry
                text: board.pages.status
                size: Theme.remarkSize
                centered: true
            }
        }
    }
}
