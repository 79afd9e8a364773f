import QtQuick
import Dravelin.Media
import Dravelin.Ui

// A scenario's picture as a rounded square on a card.
ScenarioPicture {
    property alias ground: corners.ground
    property bool dimmed: false

    height: width

    Rectangle { anchors.fill: parent; visible: parent.dimmed; color: Theme.faded(corners.ground, 0.7) }
    RoundedCorners { id: corners }
}
