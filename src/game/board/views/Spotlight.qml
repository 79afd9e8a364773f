import QtQuick
import Dravelin.Game
import Dravelin.Ui

// The light on the table in which the speaker's card stands, with the number that it left behind on its chair.
Rectangle {
    // -1 while nobody has the floor.
    property int seat: -1

    height: width
    radius: width / 2
    color: Theme.faded(Theme.accent, 0.22)
    border.color: Theme.accent
    border.width: 2 * Theme.line
    opacity: seat >= 0 ? 1 : 0
    visible: opacity > 0
    onSeatChanged: if (seat >= 0) number.text = seat + 1

    Behavior on opacity { NumberAnimation { duration: Theme.calm; easing.type: Theme.easing } }

    NumberDisc { id: number; anchors { horizontalCenter: parent.horizontalCenter; verticalCenter: parent.top } }
}
