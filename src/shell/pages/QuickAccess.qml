import QtQuick
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

// The button that floats over a signed-in player's pages, with its menu. A feature's Entry fills one of the four places
// with an IconButton; the button is there as soon as one is filled.
Item {
    id: root

    readonly property alias controller: agent
    readonly property alias assistant: assistantPlace
    readonly property alias privateChat: privateChatPlace
    readonly property alias friends: friendsPlace
    readonly property alias clan: clanPlace
    readonly property bool isUsed: assistant.children.length + privateChat.children.length + friends.children.length + clan.children.length > 0
    property alias opacitySlider: agent.opacitySlider

    anchors.fill: parent
    visible: false

    component Place: Item { width: Theme.touch; height: Theme.touch }

    Page { layer: Page.QuickAccess; closedBy: Page.SignOut }
    // A press beside the open menu closes it, and does what it would have done anyway.
    Item {
        anchors.fill: parent

        PointHandler { enabled: menu.visible; onActiveChanged: if (active) agent.SetOpen(false) }
    }
    Item {
        objectName: "quickAccess"
        // Below the head of a table, where the main page and all dialogs leave the edge free, too.
        y: Theme.head + Theme.step
        width: Theme.touch
        height: Theme.touch
        visible: root.isUsed

        AiAgentController {
            id: agent
            safeArea: root
            menuRoot: menu
            mainGroup: face
            menuGroup: menu
            mainImage: disc
            menuItems: [assistantPlace, privateChatPlace, friendsPlace, clanPlace]
        }
        Item {
            id: face

            function toggle() { agent.SetOpen(!menu.visible) }

            anchors.fill: parent
            activeFocusOnTab: true
            Accessible.role: Accessible.Button
            Accessible.name: "دسترسی سریع"
            Accessible.onPressAction: toggle()
            Keys.onSpacePressed: toggle()
            Keys.onReturnPressed: toggle()
            Keys.onEnterPressed: toggle()

            Rectangle { id: disc; anchors { fill: parent; margins: Theme.step } radius: width / 2; color: Theme.accent }
            Icon { anchors.centerIn: parent; name: "apps"; color: Theme.accentText }
            FocusRing { visible: face.activeFocus; radius: width / 2 }
        }
        Item {
            id: menu

            BackHandler { onBack: agent.SetOpen(false) }
            // The button at its edge need not move to let them in, so a second tap closes the menu.
            Place { id: assistantPlace; y: height + Theme.step }
            Place { id: privateChatPlace; x: width + Theme.step; y: height + Theme.step }
            Place { id: friendsPlace; y: 2 * (height + Theme.step) }
            Place { id: clanPlace; x: width + Theme.step; y: 2 * (height + Theme.step) }
        }
    }
}
