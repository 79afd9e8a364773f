import QtQuick
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    signal playerChosen(int userId)

    Page { id: board; source: "App/menu/leaderboard/LeaderboardPage" }
    Connections { target: board.item; function onPlayerChosen(userId) { root.playerChosen(userId) } }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "leaderboard"; text: "برترین‌ها"; iconName: "leaderboard"; onClicked: board.Open().load() } }
}
