import QtQuick
import Dravelin.App
import Dravelin.Clans
import Dravelin.Services
import Dravelin.Ui

// The player's past games and clans, in lists of the older kind (`services/lists`).
TitledPage {
    function load() {
        tabs.currentIndex = 0
        games.BindGameHistoryHistory()
    }

    title: "سابقهٔ من"
    visible: false
    onBack: visible = false

    Item {
        id: player
        width: parent.width
        height: results.height

        RichLabel {
            anchors { left: parent.left; right: results.left; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
            source: games.playerName
            size: Theme.headingSize
            bold: true
        }
        QuietButton {
            id: results
            objectName: "ownResults"
            anchors.right: parent.right
            text: "نتیجه‌ها و آمار من"
            size: Theme.textSize
            iconName: "assessment"
            onClicked: games.OpenResults()
        }
    }
    TabStrip {
        id: tabs
        anchors { top: player.bottom; topMargin: Theme.gap }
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
