import QtQuick
import Dravelin.Shell

// The older board, which the newer one leads to.
Item {
    id: root

    signal playerChosen(Item page, int userId)

    function open() { board.Open().load() }

    Page { id: board; source: "App/menu/leaderboard/LeaderboardPage" }
    Connections { target: board.item; function onPlayerChosen(userId) { root.playerChosen(board.item, userId) } }
}
