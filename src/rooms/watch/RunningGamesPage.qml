import QtQuick
import Dravelin.Engine
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    readonly property alias manager: games

    anchors.fill: parent
    visible: false

    Page {}
    References { target: UIManager.instance; property Item panelRunnedgames: root }
    RunningGames { id: games; rootRunnedGame: pane.rows; templateRunnedGame: RunningGameRow {} }
    TitledPage {
        title: "تماشای بازی"
        onBack: root.visible = false
        actions: IconButton { iconName: "refresh"; filled: true; onClicked: games.ShowRunnedGamesPage() }

        ScrollPane { id: pane; anchors.fill: parent }
    }
}
