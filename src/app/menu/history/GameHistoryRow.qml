import QtQuick
import Dravelin.App
import Dravelin.Media
import Dravelin.Ui

Card {
    id: root

    readonly property color side: game.winner < 0 ? Theme.quietText : [Theme.citizen, Theme.deraz][game.winner] ?? Theme.independent

    implicitHeight: 17 * Theme.step

    GameHistoryUIElement { id: game; txtRoomName: name; txtWinner: winner; txtSenario: scenario; txtDate: date; txtViewer: viewers }
    ScenarioPicture {
        id: emblem
        anchors { left: parent.left; top: parent.top; bottom: parent.bottom; margins: Theme.gap }
        width: height
        scenario: game.scenario
        classic: game.isClassic

        RoundedCorners {}
    }
    RichLabel { id: name; anchors { left: emblem.right; right: outcome.left; top: emblem.top; leftMargin: Theme.gap; rightMargin: Theme.step } bold: true }
    PlainLabel {
        id: scenario
        anchors { left: name.left; right: parent.right; top: name.bottom; topMargin: Theme.step; rightMargin: Theme.gap }
        size: Theme.remarkSize; color: Theme.accent
    }
    Remark { id: date; anchors { left: name.left; bottom: emblem.bottom } iconName: "schedule" }
    Remark { id: viewers; anchors { right: outcome.right; rightMargin: Theme.step; bottom: emblem.bottom } iconName: "visibility" }
    Rectangle {
        id: outcome
        anchors { right: parent.right; top: parent.top; margins: Theme.gap }
        width: winner.width + 2 * Theme.gap
        height: Theme.iconSize
        radius: height / 2
        color: Theme.faded(root.side, 0.14)

        PlainLabel { id: winner; anchors.centerIn: parent; size: Theme.remarkSize; bold: true; color: root.side }
    }
}
