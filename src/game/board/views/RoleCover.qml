import QtQuick
import Dravelin.Game
import Dravelin.Table
import Dravelin.Ui

// Lies over the picture of the player's own role. A tap turns the card face down, for onlookers; another turns it up.
Item {
    readonly property alias controller: flip
    readonly property alias covers: cover.isFront

    BtnRoleViewAnimationmanager { id: flip; controllerFront: cover; controllerBack: face }
    ButtonBase {
        id: face

        property bool isFront

        objectName: "coverRole"
        anchors.fill: parent
        onClicked: flip.Switch()
    }
    ButtonBase {
        id: cover

        property bool isFront

        objectName: "uncoverRole"
        anchors.fill: parent
        opacity: isFront ? 1 : 0
        onClicked: flip.Switch()

        Behavior on opacity { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }

        background: CardBack {}
    }
}
