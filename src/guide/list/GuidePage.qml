import QtQuick
import QtQuick.Templates as T
import Dravelin.Guide
import Dravelin.Ui

// The guide to the scenarios. In a room it shows that of the room's own alone.
Item {
    id: root

    readonly property alias controller: guide
    readonly property var orders: ["تازه‌ترین", "داغ‌ترین", "پرطرفدار", "ترند امروز", "ترند هفته", "برد دراز", "برد شهر", "برد مستقل"]

    anchors.fill: parent
    visible: false

    GuideImages {}
    GuideController { id: guide; details: details.controller }

    TitledPage {
        title: "راهنمای سناریوها"
        visible: !guide.isRoomEntry
        onBack: root.visible = false
        actions: IconButton { objectName: "refreshGuide"; iconName: "refresh"; filled: true; enabled: !guide.pages.loading; onClicked: guide.pages.Refresh() }

        Flickable {
            id: tabs
            width: parent.width
            height: Theme.touch
            contentWidth: chips.width
            contentX: contentWidth - width
            boundsBehavior: Flickable.StopAtBounds
            clip: true

            Row {
                id: chips
                spacing: Theme.step

                Repeater {
                    model: root.orders

                    ChoiceChip {
                        required property int index
                        required property string modelData

                        objectName: "order" + index
                        text: modelData
                        checkable: false
                        checked: guide.sort === index
                        onClicked: guide.ChangeSort(index)
                    }
                }
            }
        }
        ListFaces {
            anchors { left: parent.left; right: parent.right; top: tabs.bottom; bottom: parent.bottom; topMargin: Theme.step }
            count: grid.count
            pages: guide.pages
            emptyIcon: "menu_book"
            emptyText: guide.pages.status || "سناریویی برای نمایش وجود ندارد."
            loadingText: "در حال دریافت سناریوها…"

            GridView {
                id: grid
                objectName: "scenarios"
                anchors { fill: parent; leftMargin: -Theme.step; rightMargin: -Theme.step }
                clip: true
                reuseItems: true
                boundsBehavior: Flickable.StopAtBounds
                maximumFlickVelocity: 8000
                flickDeceleration: 4000
                cellWidth: Math.floor(width / 2)
                cellHeight: Math.round(0.72 * (cellWidth - 2 * Theme.step)) + 17 * Theme.step
                model: guide.scenarios

                T.ScrollIndicator.vertical: ScrollMark {}

                EndStop { view: grid }

                delegate: Item {
                    id: cell

                    required property var record

                    width: grid.cellWidth
                    height: grid.cellHeight

                    GuideCard {
                        objectName: "scenario" + cell.record.scenarioId
                        anchors { fill: parent; margins: Theme.step }
                        record: cell.record
                        onClicked: guide.OpenScenario(cell.record.scenarioId)
                    }
                }
                footer: ListEnd {
                    width: grid.width
                    count: grid.count
                    pages: guide.pages
                }
            }
        }
    }
    GuideDetails { id: details; onBack: guide.CloseDetails() }
}
