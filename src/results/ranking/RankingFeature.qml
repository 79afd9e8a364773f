import QtQuick
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    signal playerChosen(Item page, int userId)
    // The older board is wanted, which ranks by cups and wins.
    signal cupsChosen

    Page { id: board; source: "Results/ranking/RankingPage" }
    Connections {
        target: board.item

        function onPlayerChosen(userId) { root.playerChosen(board.item, userId) }
        function onCupsChosen() { root.cupsChosen() }
    }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "leaderboard"; text: "برترین‌ها"; iconName: "leaderboard"; onClicked: board.Open() } }
}
