import QtQuick
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    Page { id: news; source: "Example/NewsPage" }

    Entry {
        place: root.places.profileRows
        content: ListRow { objectName: "news"; text: "خبرها"; iconName: "campaign"; chevron: true; onClicked: news.Open() }
    }
}
