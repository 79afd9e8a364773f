import QtQuick
import Dravelin.Example
import Dravelin.Ui

TitledPage {
    visible: false
    resources: NewsList { id: list }
    title: "خبرها"
    onBack: visible = false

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
