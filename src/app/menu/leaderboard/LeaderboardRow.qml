import QtQuick
import Dravelin.App
import Dravelin.Media
import Dravelin.Ui

PlainButton {
    id: root

    signal chosen(int userId)

    objectName: entry.isOwn ? "ownRank" : ""
    width: parent ? parent.width : 0
    height: Theme.touch + Theme.step
    onClicked: if (entry.userId > 0) chosen(entry.userId)

    background: Card {
        raised: entry.isOwn || (root.down && entry.userId > 0)
        border.color: entry.isOwn ? Theme.accent : Theme.raised
    }

    component Medal: Icon {
        anchors.centerIn: parent
        name: "military_tech"
    }

    LeaderboardItem {
        id: entry
        deliveredAvatar: avatar
        txtDisplayname: name
        txtWin: wins
        txtCup: cups
        txtRank: rank
        img1: gold
        img2: silver
        img3: bronze
        img4: fourth
    }
    PlainLabel {
        id: rank
        anchors { left: parent.left; verticalCenter: parent.verticalCenter }
        width: 9 * Theme.step
        bold: true
        quiet: true
        centered: true

        Medal { id: gold; color: Theme.cup }
        Medal { id: silver; color: Theme.silver }
        Medal { id: bronze; color: Theme.bronze }
        Medal { id: fourth; color: Theme.gem }
    }
    PlayerAvatar { id: avatar; anchors { left: rank.right; verticalCenter: parent.verticalCenter } width: 9 * Theme.step }
    RichLabel { id: name; anchors { left: avatar.right; right: cups.left; top: avatar.top; margins: Theme.gap; topMargin: Theme.step / 2 } bold: true }
    WinCount { id: wins; anchors { left: name.left; top: name.bottom } }
    CurrencyChip { id: cups; anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter } kind: CurrencyChip.Cup }
}
