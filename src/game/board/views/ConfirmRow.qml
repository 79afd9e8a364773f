import QtQuick
import Dravelin.Game
import Dravelin.Ui

// An action that waits for the player's word: the ability, its target, and the two answers.
Item {
    id: root

    property string title
    property alias emblem: face.emblem
    property alias tone: face.tone

    width: parent.width
    height: Theme.touch
    Component.onCompleted: TableSight.instance.Uncover()

    PanelActionConfirm { id: row; txtIdInRoom: seat }
    Card { anchors.fill: parent; radius: height / 2; border.color: face.tint; border.width: Theme.line }
    Row {
        anchors { left: parent.left; leftMargin: Theme.step; verticalCenter: parent.verticalCenter }

        TokenFace { id: face; width: 6 * Theme.step }
        Icon { anchors.verticalCenter: parent.verticalCenter; name: "chevron_left"; size: Theme.margin; color: Theme.quietText }
        NumberDisc { id: seat; anchors.verticalCenter: parent.verticalCenter; tint: Theme.text }
    }
    Row {
        anchors.right: parent.right

        IconButton { objectName: "withdraw " + root.title; iconName: "close"; tint: Theme.quietText; onClicked: row.Withdraw() }
        IconButton { objectName: "confirm " + root.title; iconName: "check"; checked: true; onClicked: row.SendConfirm() }
    }
}
