import QtQuick
import Dravelin.Results
import Dravelin.Ui

Item {
    id: root

    readonly property bool isFilled: board.count > 0

    // 0 takes the last choice back: its board is gone.
    signal playerChosen(int userId)
    signal cupsChosen

    anchors.fill: parent
    visible: false
    onIsFilledChanged: if (!isFilled) playerChosen(0)

    LeaderboardPanel { id: board; paging: endPaging }
    ScrollEndPaging { id: endPaging; scroll: list }

    TitledPage {
        title: "برترین‌ها"
        onBack: root.visible = false

        actions: [
            IconButton { objectName: "refreshBoard"; iconName: "refresh"; filled: true; enabled: !board.pages.loading; onClicked: board.Reload() },
            IconButton { objectName: "cups"; iconName: "emoji_events"; filled: true; tint: Theme.cup; onClicked: root.cupsChosen() }
        ]

        TabStrip {
            id: tabs
            width: parent.width
            titles: ["بازیکنان", "گردانندگان", "رسمی", "عمومی"]
            Binding on currentIndex { value: board.kind }
            onActivated: index => board.Switch(index)
        }
        EvenRow {
            id: selectors
            anchors { top: tabs.bottom; topMargin: Theme.step }
            width: parent.width

            MenuField { objectName: "selectBoard"; text: board.boardLabel; enabled: board.canSelectBoard; onClicked: board.OpenChoices() }
            MenuField { objectName: "selectPeriod"; text: board.periodLabel; enabled: board.canSelectPeriod; onClicked: board.OpenPeriods() }
        }
        ListFaces {
            anchors { left: parent.left; right: parent.right; top: selectors.bottom; bottom: footer.top; topMargin: Theme.gap }
            count: board.count
            pages: board.pages
            error: board.pages.canRetry ? board.emptyMessage || board.pages.status : ""
            emptyText: board.emptyMessage
            emptyIcon: "leaderboard"

            ScrollList {
                id: list
                objectName: "rankingList"
                anchors.fill: parent
                spacing: Theme.step
                reuseItems: true
                currentIndex: -1
                model: board.rows
                header: RankingHeader { panel: board; onChosen: id => root.playerChosen(id) }
                delegate: RankRow {
                    width: list.width
                    onClicked: root.playerChosen(record.userId)
                }
                // Its height stays while a page is loading, so that nothing moves under the reader.
                footer: Item {
                    width: list.width
                    height: Theme.touch

                    QuietButton {
                        objectName: "moreRanks"; anchors.centerIn: parent
                        text: "بیشتر"; visible: board.pages.canLoadMore
                        onClicked: board.pages.LoadMore()
                    }
                }
            }
        }
        Item {
            id: footer
            anchors.bottom: parent.bottom
            width: parent.width
            height: Theme.touch

            Paragraph {
                anchors {
                    left: parent.left; right: again.visible ? again.left : parent.right
                    rightMargin: again.visible ? Theme.gap : 0; verticalCenter: parent.verticalCenter
                }
                visible: board.count > 0 || !board.pages.canRetry || board.emptyMessage !== ""
                text: board.pages.status
                size: Theme.remarkSize
                quiet: true
                centered: !again.visible
            }
            QuietButton {
                id: again; objectName: "retryRanks"; anchors.right: parent.right
                text: "تلاش دوباره"; visible: board.pages.canRetry && board.count > 0
                onClicked: board.pages.Retry()
            }
        }
    }
    RankingMenu { panel: board }
}
