import QtQuick
import Dravelin.Clans
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Ui

// An avatar or banner that a clan may take.
SocialRowButton {
    id: root

    objectName: "clanChoice" + choice.index
    subject: choice.index
    onClicked: choice.Choose()

    background: Card { raised: root.down || choice.isChosen; border.color: choice.isChosen ? Theme.accent : Theme.outline }

    ClanBanerItem { id: choice; deliveredImage: picture; txtPrice: price }
    DeliveredPicture {
        id: picture
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: price.top; margins: Theme.step }
        fillMode: Picture.Fit
        tellsFailures: false
    }
    CurrencyChip { id: price; anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: Theme.step } }
}
