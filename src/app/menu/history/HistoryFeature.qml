import QtQuick
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    Page { id: history; source: "App/menu/history/HistoryPage" }

    Entry {
        place: root.places.profileRows
        content: ListRow { objectName: "history"; text: "سابقهٔ من"; iconName: "history"; chevron: true; onClicked: history.Open().load() }
    }
}
