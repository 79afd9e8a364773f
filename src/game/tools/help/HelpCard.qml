import QtQuick
import Dravelin.Game
import Dravelin.Media
import Dravelin.Ui

// A role's picture and name, dimmed when the game is played without it.
Item {
    id: root

    readonly property int openSound: 2
    readonly property Grid grid: parent as Grid

    width: (grid.width - (grid.columns - 1) * grid.spacing) / grid.columns
    height: picture.height + name.height + Theme.step / 2
    scale: tap.pressed ? 0.96 : 1

    HelpItem { id: card; txtRoleName: name; roleHideView: absent; deliveredRole: picture.binding }

    PublicRolePicture { id: picture; width: parent.width; height: width * 4 / 3; opacity: absent.visible ? 0.22 : 1 }
    PlainLabel {
        id: absent
        anchors.fill: picture
        visible: false
        text: "در بازی نیست"
        size: Theme.remarkSize
        centered: true
    }
    PlainLabel {
        id: name
        anchors.bottom: parent.bottom
        width: parent.width
        size: Theme.remarkSize
        bold: true
        centered: true
        quiet: absent.visible
    }
    PlainButton {
        id: tap
        anchors.fill: parent
        onClicked: {
            card.PlayFx(root.openSound)
            card.OpenRoleDetail()
        }
    }
}
