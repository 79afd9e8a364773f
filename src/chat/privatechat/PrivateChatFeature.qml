import QtQuick
import Dravelin.Chat
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places
    readonly property alias isAllowed: host.isAllowed

    // The list that asks, and whose card it wants.
    signal profileChosen(var page, real userId)

    function openPeer(userId: int) { host.OpenPeer(userId) }
    function close() { host.Close() }

    PrivateChatDriver {}
    Page { id: page; source: "Chat/privatechat/window/PrivateChatPanel"; layer: Page.Floating; closedBy: Page.SignOut }
    PrivateChatHost { id: host; window: page; agent: root.places.quickAccess }
    PrivateChatNotice { id: notice; agent: root.places.quickAccess }
    Connections {
        target: page.item
        function onProfileChosen(userId) { root.profileChosen(page.item.list, userId) }
    }

    Entry {
        place: host.isAllowed ? root.places.quickPrivateChat : null
        content: IconButton {
            objectName: "privateChatButton"; iconName: "forum"; filled: true
            tint: notice.redness > 0 ? Theme.danger : Theme.text
            onClicked: host.Toggle()
        }
    }
}
