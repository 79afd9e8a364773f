import QtQuick
import Dravelin.Media
import Dravelin.Ui

// A player or clan from the fourth rank on.
SocialRowButton {
    id: root

    required property var record

    objectName: "rank" + record.rank
    height: Theme.touch
    enabled: record.userId > 0
    subject: record.identity

    background: Card { raised: root.down }

    RankFigure { id: rank; anchors { left: parent.left; verticalCenter: parent.verticalCenter } width: 8 * Theme.step; text: root.record.rank; quiet: true }
    PlayerAvatar { id: avatar; anchors { left: rank.right; verticalCenter: parent.verticalCenter } width: 8 * Theme.step; key: root.record.artwork }
    RichLabel {
        anchors { left: avatar.right; right: games.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        source: root.record.name
        bold: true
    }
    RankFigure { id: games; anchors { right: score.left; verticalCenter: parent.verticalCenter } width: 16 * Theme.step; text: root.record.games; quiet: true }
    RankFigure { id: score; anchors { right: parent.right; verticalCenter: parent.verticalCenter } width: 17 * Theme.step; text: root.record.score }
}
