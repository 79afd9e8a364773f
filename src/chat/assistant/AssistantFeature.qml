import QtQuick
import Dravelin.Chat
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    // A closed window keeps the conversation. Only "disconnect" and the sign-out end it, by freeing the window.
    Page {
        id: page
        source: "Chat/assistant/DravelinUlmarWindow"
        layer: Page.Floating
        closedBy: Page.SignOut | Page.GameStart | Page.TableCall
    }
    Connections {
        target: page.item
        function onDisconnectChosen() { page.Discard() }
    }
    UlmarChatHost { id: host; window: page; agent: root.places.quickAccess }

    Entry {
        place: host.isAvailable ? root.places.quickAssistant : null
        content: IconButton { objectName: "assistant"; iconName: "assistant"; filled: true; onClicked: host.Open() }
    }
}
