import QtQuick
import Dravelin.Game
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    Page { id: clans; source: "Clans/pages/ClansPage"; layer: Page.OverRoom }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "clans"; text: "کلن‌ها"; iconName: "shield"; onClicked: clans.Open().load() } }
    Connections {
        target: UserPropertiesManager.instance

        function onClanRequested(clanId) { clans.Open().manager.showClanFromRoom(clanId) }
    }
}
