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
        RunningGames { id: games }
    ]
    title: "تماشای بازی"
    onBack: visible = false
    actions: IconButton { iconName: "refresh"; filled: true; onClicked: games.ShowRunnedGamesPage() }

    ScrollList {
        id: view
        objectName: "runningGameList"
        anchors.fill: parent
        reuseItems: true
        currentIndex: -1
        model: games.rows
        delegate: VirtualRow { width: view.width; rows: games.rows; sourceComponent: RunningGameRow {} }
    }
}
