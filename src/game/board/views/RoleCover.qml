import QtQuick
import Dravelin.Game
import Dravelin.Ui

// Lies over the picture of the player's own role. A tap turns the card face down, for onlookers; another turns it up.
Item {
    readonly property alias controller: flip
    readonly property alias covers: cover.isFront

    BtnRoleViewAnimationmanager { id: flip; controllerFront: cover }
    CardBack {
        id: cover

        property bool isFront

        anchors.fill: parent
        opacity: isFront ? 1 : 0

        Behavior on opacity { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }
    }
    PlainButton { objectName: "turnRole"; anchors.fill: parent; onClicked: flip.Switch() }
}
