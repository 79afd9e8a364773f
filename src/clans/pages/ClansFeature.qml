import QtQuick
import Dravelin.Game
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    signal settingsAsked

    Page { id: page; source: "Clans/pages/ClansPage"; layer: Page.OverRoom }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "clans"; text: "کلن‌ها"; iconName: "shield"; onClicked: page.Open().load() } }
    Entry {
        place: root.places.quickClan
        content: Item {
            anchors.fill: parent

            AiAgentClanAction {
                down: quick
                up: shield
                clans: page.item ? page.item.window : null
                onSettingsAsked: { root.places.quickAccess.SetOpen(false); root.settingsAsked() }
            }
            Connections { target: page.item ? page.item.window : null; function onBoardAsked() { root.places.quickAccess.SetOpen(false) } }
            // The icon for the members of a clan.
            Item { id: shield; readonly property string iconName: "shield" }
            IconButton {
                id: quick
                objectName: "quickClan"
                iconName: "settings"
                filled: true
                // The window must be there when the action looks for it.
                onPressed: page.Make().makeClanPage()
            }
        }
    }
    Connections {
        target: UserPropertiesManager.instance

        function onClanRequested(clanId) { page.Make().manager.showClanFromRoom(clanId) }
    }
}
