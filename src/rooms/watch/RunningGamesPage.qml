import QtQuick
import Dravelin.Engine
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Ui

TitledPage {
    id: root

    readonly property alias manager: games

    visible: false
    resources: [
        Page {},
        References { target: UIManager.instance; property Item panelRunnedgames: root },
        RunningGames { id: games; rootRunnedGame: pane.rows; templateRunnedGame: RunningGameRow {} }
    ]
    title: "تماشای بازی"
    onBack: visible = false
    actions: IconButton { iconName: "refresh"; filled: true; onClicked: games.ShowRunnedGamesPage() }

    ScrollPane { id: pane; anchors.fill: parent }
}
