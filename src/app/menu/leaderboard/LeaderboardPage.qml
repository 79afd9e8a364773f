import QtQuick
import Dravelin.App
import Dravelin.Ui

TitledPage {
    id: root

    signal playerChosen(int userId)

    function load() { board.BindLeaderboards() }

    title: "جام و برد"
    visible: false
    onBack: visible = false

    ListFaces {
        anchors.fill: parent
        count: winner.children.length
        loading: board.loading
        error: board.failed ? "جدول برترین‌ها دریافت نشد." : ""
        onRetry: board.BindLeaderboards()

        Leaderboard {
            id: board
            templateLeaderbordN1: PodiumPlace { onChosen: id => root.playerChosen(id) }
            templateLeaderbordN1N2: PodiumPlace { place: 2; onChosen: id => root.playerChosen(id) }
            templateLeaderbordN1N3: PodiumPlace { place: 3; onChosen: id => root.playerChosen(id) }
            templateLeaderbord: LeaderboardRow { onChosen: id => root.playerChosen(id) }
            parentLeaderbordN1: winner
            parentLeaderbordN23: runnersUp
            parentLeaderbord: rest
            parentLeaderbordNPlusList: rest
        }
        ScrollPane {
            anchors.fill: parent

            Item {
                width: parent.width
                height: 48 * Theme.step

                Row { id: runnersUp; anchors.fill: parent; spacing: width - 2 * winner.width }
                Item { id: winner; anchors.horizontalCenter: parent.horizontalCenter; width: 26 * Theme.step; height: parent.height }
            }
            Column { id: rest; objectName: "leaderboardList"; width: parent.width; spacing: Theme.step }
        }
    }
}
