import QtQuick
import Dravelin.App
import Dravelin.Results
import Dravelin.Ui

PodiumStand {
    id: root

    signal chosen(int userId)

    enabled: entry.userId > 0
    onClicked: chosen(entry.userId)
    data: LeaderboardItemTop { id: entry; deliveredAvatar: root.avatar; txtDisplayname: root.nameLabel; txtWin: wins; txtCup: cups }

    CurrencyChip { id: cups; anchors.horizontalCenter: parent.horizontalCenter; kind: CurrencyChip.Cup }
    WinCount { id: wins; anchors.horizontalCenter: parent.horizontalCenter }
}
