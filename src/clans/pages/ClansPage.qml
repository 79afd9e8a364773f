import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// The clans, and over their list what belongs to one of them.
Item {
    id: root

    readonly property alias manager: clansManager
    // For the quick-access menu.
    readonly property alias window: clanPage.connection

    // The list, at its first tab.
    function load() {
        tabs.currentIndex = 0
        clansManager.Bind()
    }

    anchors.fill: parent
    visible: false

    ClansManager { id: clansManager; panelClans: root; txtSerachClanByName: name; txtSerachClanByCode: code }

    TitledPage {
        title: "کلن‌ها"
        onBack: clansManager.Hide()
        actions: IconButton { objectName: "foundClan"; visible: !clansManager.hasClan; iconName: "add"; filled: true; onClicked: maker.manager.SetIsCreatePage(true) }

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
            anchors { left: parent.left; right: parent.right; top: search.bottom; bottom: parent.bottom; topMargin: Theme.gap }
            count: list.count
            loading: clansManager.loading
            error: clansManager.failed ? "فهرست کلن‌ها دریافت نشد." : ""
            emptyIcon: search.visible ? "search" : "shield"
            emptyText: search.visible ? "کلنی با نام یا کد آن پیدا کنید." : "هنوز کلنی ساخته نشده است."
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
    }
    ClanPage { id: clanPage; manager: clansManager }
    ClanMaker { id: maker }
    ClanRequestsPage {}
    ClanBoardPage {}
}
