import QtQuick
import Dravelin.Clans
import Dravelin.Shell
import Dravelin.Ui

// The clans, and over their list what belongs to one of them.
Item {
    id: root

    readonly property alias manager: clansManager
    // For the quick-access menu. None while no clan has been opened.
    readonly property ConnectedClanPage window: clanPage.item ? clanPage.item.connection : null

    function makeClanPage() {
        // On the open page it would come to lie over the form that changes the clan.
        if (!clanPage.item || !visible)
            clanPage.Make()
    }

    // The list, at its first tab.
    function load() {
        tabs.currentIndex = 0
        clansManager.Bind()
    }

    anchors.fill: parent
    visible: false
    // A room closes the whole page, whatever is open over the list.
    onVisibleChanged: if (!visible) board.Close()

    ClansManager { id: clansManager; panelClans: root; txtSerachClanByName: name; txtSerachClanByCode: code }

    TitledPage {
        title: "کلن‌ها"
        onBack: clansManager.Hide()

        TabStrip {
            id: tabs
            width: parent.width
            titles: ["پیشنهادی", "برترین‌ها", "جستجو"]
            onActivated: index => [clansManager.Bind, clansManager.TopClan, clansManager.DeleteClansUI][index]()
        }
        EvenRow {
            id: search
            anchors { top: tabs.bottom; topMargin: Theme.gap }
            width: parent.width
            height: visible ? Theme.touch : 0
            visible: tabs.currentIndex === 2

            InputField { id: name; objectName: "searchClanName"; placeholderText: "نام کلن"; startsFocused: true; onAccepted: clansManager.SerachClan() }
            InputField { id: code; objectName: "searchClanCode"; placeholderText: "کد"; leftToRight: true; onAccepted: clansManager.SerachClan() }
            MainButton { objectName: "searchClan"; text: "جستجو"; iconName: "search"; onClicked: clansManager.SerachClan() }
        }
        ListFaces {
            anchors { left: parent.left; right: parent.right; top: search.bottom; bottom: founding.top; topMargin: Theme.gap }
            count: list.count
            loading: clansManager.loading
            error: clansManager.failed ? "فهرست کلن‌ها دریافت نشد." : ""
            emptyIcon: search.visible ? "search" : "shield"
            emptyText: !clansManager.hasAsked ? "کلنی را با نام یا کد آن پیدا کنید."
                     : search.visible ? "کلنی با این مشخصات پیدا نشد." : "هنوز کلنی ساخته نشده است."
            onRetry: clansManager.Retry()

            ScrollList {
                id: list
                objectName: "clanList"
                anchors.fill: parent
                reuseItems: true
                currentIndex: -1
                model: clansManager.clans
                delegate: VirtualRow { width: list.width; rows: clansManager.clans; sourceComponent: ClanRow {} }
            }
        }
        Item {
            id: founding
            anchors.bottom: parent.bottom
            width: parent.width
            height: visible ? Theme.touch + Theme.gap : 0
            visible: !clansManager.hasClan

            MainButton {
                objectName: "foundClan"; anchors.bottom: parent.bottom
                width: parent.width; text: "ساخت کلن"; iconName: "add"
                onClicked: maker.Make().manager.SetIsCreatePage(true)
            }
        }
    }
    Page { id: clanPage; source: "Clans/pages/ClanPage"; holder: root }
    // A game that waits for the player hides it with the whole page, and what is written there stays.
    Page { id: maker; source: "Clans/maker/ClanMaker"; holder: root; closedBy: Page.AnyEvent & ~Page.TableCall }
    Page { id: board; source: "Clans/board/ClanBoardPage"; holder: root }
    Connections {
        target: clansManager

        function onClanAsked() { root.makeClanPage() }
        function onEditingAsked(clan) { maker.Make().manager.ShowAndEdit(clan) }
    }
    Connections { target: clanPage.item; function onBoardAsked() { board.Make().board.ShowChatRooms() } }
}
