import QtQuick
import Dravelin.Competitions
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    // What has become of its gems is followed after the room has gone.
    Page { id: prizes; source: "Competitions/prizes/PublicLobbyPage"; layer: Page.OverRoom; closedBy: Page.SignOut | Page.RoomEntry | Page.GameStart }
    Page { id: events; source: "Competitions/official/OfficialPage"; layer: Page.OverRoom }
    PublicLobbyBridge { id: lobby; window: prizes; officialWindow: events }

    Entry { place: root.places.roomKinds; content: PublicCreationSelector { bridge: lobby } }
    Entry {
        place: root.places.lobbyTools
        content: IconButton {
            objectName: "roomPrizes"; visible: lobby.hasPrizes
            enabled: !lobby.isOpeningPrizes; iconName: "emoji_events"; filled: true
            onClicked: lobby.OpenLobby()
        }
    }
    Entry {
        place: root.places.lobbyTools
        content: BarButton {
            objectName: "roomEvent"; visible: lobby.hasEvent; width: 13 * Theme.step; height: Theme.touch
            text: "رقابت رسمی"; iconName: "leaderboard"; onClicked: lobby.OpenEvent()
        }
    }
}
