import QtQuick
import Dravelin.App
import Dravelin.Clans
import Dravelin.Services
import Dravelin.Ui

// The player's past games and clans.
TitledPage {
    id: root

    function load() {
        tabs.currentIndex = 0
        games.BindGameHistoryHistory()
    }

    title: "سابقهٔ من"
    visible: false
    onBack: visible = false

    TabStrip {
        id: tabs
        width: parent.width
        titles: ["بازی‌ها", "کلن‌ها"]
        onActivated: index => index === 0 ? games.BindGameHistoryHistory() : clans.BindClanMembershipHistory()
    }
    TabBody {
        strip: tabs
        index: 0

        PanelGameHistoryBinder { id: games }
        PagedListView {
            anchors.fill: parent
            binder: games
            rowTemplate: GameHistoryRow {}
            emptyIcon: "history"
            emptyText: "هنوز بازی‌ای را به پایان نرسانده‌اید."
            onRetry: games.BindGameHistoryHistory()
        }
    }
    TabBody {
        strip: tabs
        index: 1

        PanelMembershiphistoryBinder { id: clans }
        PagedListView {
            anchors.fill: parent
            binder: clans
            rowTemplate: ClanHistoryRow {}
            emptyIcon: "shield"
            emptyText: "تا امروز عضو کلنی نبوده‌اید."
            onRetry: clans.BindClanMembershipHistory()
        }
    }
}
