import QtQuick
import Dravelin.Engine
import Dravelin.Net
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Ui

// The rooms of the chosen server.
TitledPage {
    id: root

    readonly property alias tools: toolRow
    readonly property Item kinds: creation.item ? creation.item.kinds : null

    signal userSearchChosen

    visible: false
    resources: [
        Page { closedBy: Page.SignOut | Page.RoomEntry | Page.GameStart },
        Page { id: creation; source: "Rooms/create/CreateRoomPage" },
        References { target: UIManager.instance; property Item panelRooms: root; property Item txtCreatRoomPrice: price },
        RoomList { id: rooms },
        NewScenarioLobbyExtensions {
            id: choices
            multiple: true
            onChanged: {
                filters.OnFilterSenarioChanged()
                view.positionViewAtBeginning()
            }
        },
        RoomsFilterManager { id: filters; list: rooms; newScenarios: choices; txtName: search }
    ]
    onVisibleChanged: {
        creation.Close()
        scenarios.visible = false
    }
    title: rooms.serverName || "اتاق‌ها"
    onBack: NetworkManager.instance.ShutDownNetworkManager(true, false)
    actions: [
        Row { id: toolRow },
        IconButton { objectName: "userSearch"; iconName: "person_search"; filled: true; onClicked: root.userSearchChosen() },
        IconButton { objectName: "refreshRooms"; iconName: "refresh"; filled: true; onClicked: rooms.Refresh() }
    ]

    Column {
        id: top
        width: parent.width
        spacing: Theme.gap

        Row {
            spacing: Theme.gap

            InputField {
                id: search
                objectName: "roomSearch"
                width: top.width - Theme.touch - Theme.gap
                iconName: "search"
                placeholderText: "جستجوی نام اتاق"
                onTextEdited: {
                    filters.OnFilterNameChanged()
                    view.positionViewAtBeginning()
                }
            }
            QuietButton {
                objectName: "roomFilters"
                width: Theme.touch
                iconName: "filter_list"
                checked: scenarios.visible
                tint: filters.hidesScenarios ? Theme.accent : Theme.text
                onClicked: scenarios.visible = !scenarios.visible

                Rectangle {
                    x: Theme.gap; y: x; width: 1.5 * Theme.step; height: width
                    radius: width / 2; color: Theme.accent; visible: filters.hidesScenarios
                }
            }
        }
        ScrollArea {
            id: scenarios
            width: parent.width
            height: Math.min(contentHeight, 4 * Theme.touch)
            contentHeight: cells.height
            visible: false

            ScenarioGrid { id: cells; choices: choices }
            BackHandler { onBack: scenarios.visible = false }
        }
        Card {
            width: parent.width
            height: 8 * Theme.step
            visible: rooms.isReconnecting
            border.color: Theme.danger

            IconFact { anchors.centerIn: parent; iconName: "cloud_off"; tint: Theme.danger; text: "ارتباط با سرور قطع شد؛ در حال اتصال دوباره" }
        }
    }
    ListFaces {
        anchors { left: parent.left; right: parent.right; top: top.bottom; bottom: create.top; topMargin: Theme.gap; bottomMargin: Theme.gap }
        count: view.count
        loading: rooms.isLoading
        error: rooms.hasFailed ? "ارتباط با این سرور برقرار نیست." : ""
        emptyIcon: rooms.hasRooms ? "search" : "meeting_room"
        emptyText: rooms.hasRooms ? "اتاقی با این مشخصات پیدا نشد." : "هنوز اتاقی باز نشده؛ اولین اتاق را شما بسازید."
        onRetry: rooms.Refresh()

        ScrollList {
            id: view
            objectName: "roomList"
            anchors.fill: parent
            reuseItems: true
            cacheBuffer: 0
            currentIndex: -1
            model: rooms.rows
            delegate: VirtualRow { width: view.width; rows: rooms.rows; sourceComponent: RoomRow {} }
        }
    }
    MainButton {
        id: create
        objectName: "newRoom"
        anchors.bottom: parent.bottom
        width: parent.width
        text: "ساخت اتاق"
        iconName: "add"
        onClicked: creation.Open()

        CurrencyChip {
            id: price; objectName: "basePrice"
            anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
            color: Theme.page
        }
    }
}
