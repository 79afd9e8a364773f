import QtQuick
import QtQuick.Templates as T
import Dravelin.Social
import Dravelin.Ui

// One of a player's collections, for a tab of that player's card. It is loaded whenever it comes into sight:
//
//     TabBody { strip: strip; index: 1; ProfileCollections { anchors.fill: parent; userId: root.userId } }
Item {
    // 0 for items, 1 for achievements and 2 for prize cards.
    property int kind
    // 0 is nobody.
    property int userId
    // Follows the avatar that the player puts on here.
    property alias profileAvatar: panel.profileAvatar

    onUserIdChanged: panel.Open(kind, userId)
    onKindChanged: panel.Open(kind, userId)

    ProfileCollectionsPanel { id: panel }

    FittedLabel {
        id: heading
        anchors { left: parent.left; right: filters.left; rightMargin: Theme.gap }
        height: Theme.touch
        text: panel.heading
        size: Theme.headingSize
        leastSize: Theme.textSize
        bold: true
    }
    DropDown {
        id: filters
        objectName: "collectionFilters"
        anchors.right: refresh.left
        width: visible ? 26 * Theme.step : 0
        visible: panel.filters.length > 0
        enabled: !panel.changing
        model: panel.filters
        Binding on currentIndex { value: panel.filter }
        onActivated: index => panel.SelectFilter(index)
    }
    IconButton {
        id: refresh; objectName: "refreshCollection"; anchors.right: parent.right
        iconName: "refresh"; enabled: !panel.pages.loading && !panel.changing
        onClicked: panel.pages.Refresh()
    }
    ListFaces {
        anchors { left: parent.left; right: parent.right; top: heading.bottom; bottom: footer.top; topMargin: Theme.step }
        count: grid.count
        pages: panel.pages
        loading: panel.pages.loading || panel.changing
        emptyText: panel.pages.status
        loadingText: panel.pages.status
        emptyIcon: "style"

        GridView {
            id: grid
            objectName: "collectionGrid"
            anchors.fill: parent
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            cacheBuffer: 0
            reuseItems: true
            cellWidth: Math.floor(width / 3)
            cellHeight: 34 * Theme.step
            model: panel.cards

            T.ScrollIndicator.vertical: ScrollMark {}

            delegate: Item {
                id: cell

                required property var record

                width: grid.cellWidth
                height: grid.cellHeight

                CollectionCard {
                    anchors { fill: parent; margins: Theme.step / 2 }
                    record: cell.record
                    canAct: panel.canAct
                    onActivated: panel.Activate(cell.record.id)
                }
            }
            // Its height stays while a page is loading, so that nothing moves under the reader.
            footer: Item {
                width: grid.width
                height: Theme.touch

                QuietButton {
                    objectName: "moreCollection"; anchors.centerIn: parent
                    text: "بیشتر"; visible: panel.pages.canLoadMore
                    onClicked: panel.pages.LoadMore()
                }
            }
        }
    }
    Item {
        id: footer
        anchors.bottom: parent.bottom
        width: parent.width
        height: visible ? Theme.touch : 0
        visible: grid.count > 0 && panel.pages.status !== "" && !panel.pages.loading

        Paragraph {
            anchors { left: parent.left; right: again.visible ? again.left : parent.right; verticalCenter: parent.verticalCenter }
            text: panel.pages.status; size: Theme.remarkSize; quiet: true
        }
        QuietButton {
            id: again; objectName: "retryCollection"; anchors.right: parent.right
            text: "تلاش دوباره"; visible: panel.pages.canRetry
            onClicked: panel.pages.Retry()
        }
    }
}
