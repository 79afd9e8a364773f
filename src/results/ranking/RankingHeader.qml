import QtQuick
import Dravelin.Results
import Dravelin.Ui

// The podium, and the titles of the columns below it.
Item {
    id: root

    required property LeaderboardPanel panel

    signal chosen(int userId)

    component Place: PodiumStand {
        id: stand

        readonly property var record: root.panel.podium[place - 1]

        objectName: "place" + place
        visible: record ? true : false
        enabled: record?.userId > 0
        subject: record?.identity ?? ""
        avatar.key: record?.artwork ?? ""
        nameLabel.source: record?.name ?? ""
        onClicked: root.chosen(record.userId)

        RankFigure { width: parent.width; text: stand.record?.score ?? ""; size: Theme.headingSize; color: stand.metal }
        RankFigure { width: parent.width; text: root.panel.gamesTitle + ": " + (stand.record?.games ?? ""); size: Theme.remarkSize; bold: false; quiet: true }
    }

    width: ListView.view ? ListView.view.width : 0
    // Also of an empty board, or the first rows would push it out of sight.
    height: podium.height + titles.height + Theme.step
    visible: panel.count > 0

    Item {
        id: podium
        width: parent.width
        height: 48 * Theme.step

        Place { place: 2; anchors.left: parent.left }
        Place { place: 1; anchors.horizontalCenter: parent.horizontalCenter }
        Place { place: 3; anchors.right: parent.right }
    }
    Item {
        id: titles
        anchors.top: podium.bottom
        width: parent.width
        height: 5 * Theme.step

        PlainLabel {
            anchors { left: parent.left; leftMargin: 18 * Theme.step; verticalCenter: parent.verticalCenter }
            text: root.panel.nameTitle; size: Theme.remarkSize; quiet: true
        }
        RankFigure {
            id: games
            anchors { right: score.left; verticalCenter: parent.verticalCenter }
            width: 16 * Theme.step; text: root.panel.gamesTitle; size: Theme.remarkSize; bold: false; quiet: true
        }
        RankFigure {
            id: score
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            width: 17 * Theme.step; text: root.panel.metricTitle; size: Theme.remarkSize; bold: false; quiet: true
        }
    }
}
