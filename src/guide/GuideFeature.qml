import QtQuick
import Dravelin.Guide
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    Page { id: guide; source: "Guide/list/GuidePage"; layer: Page.OverRoom }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "guide"; text: "راهنما"; iconName: "school"; onClicked: guide.Open() } }
    Entry {
        place: root.places.lobbyTools
        content: IconButton {
            objectName: "roomGuide"
            visible: room.hasGuide
            iconName: "school"
            filled: true
            onClicked: guide.Make().controller.OpenRoomGuide()

            Item { RoomGuide { id: room } }
        }
    }
}
