import QtQuick
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    Page { id: friends; source: "Social/friends/FriendsPage"; layer: Page.OverRoom }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "friends"; text: "دوستان"; iconName: "group"; onClicked: friends.Open() } }
    Entry {
        place: root.places.quickFriends
        content: IconButton {
            objectName: "quickFriends"
            iconName: "group"
            filled: true
            onClicked: {
                root.places.quickAccess.SetOpen(false)
                if (friends.IsInFront())
                    friends.Close()
                else
                    friends.Open()
            }
        }
    }
}
