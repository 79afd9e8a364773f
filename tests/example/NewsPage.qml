import QtQuick
import Dravelin.Example
import Dravelin.Ui

TitledPage {
    id: root

    title: "خبرها"
    visible: false
    onBack: visible = false

    Item { NewsList { id: list } }
    ListFaces {
        anchors.fill: parent
        count: view.count
        pages: list.pages
        emptyIcon: "campaign"
        emptyText: "هنوز خبری نیست."

        ScrollList {
            id: view
            anchors.fill: parent
            reuseItems: true
            model: list.news
            delegate: ListRow {
                required property var record

                width: ListView.view.width
                text: record.title
            }
            footer: ListEnd { count: view.count; pages: list.pages }
        }
    }
}
