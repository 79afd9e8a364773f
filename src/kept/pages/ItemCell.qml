import QtQuick
import Dravelin.Kept
import Dravelin.Media
import Dravelin.Ui

PlainButton {
    id: root

    width: parent ? (parent.width - 3 * Theme.step) / 4 : 0
    height: width + 5 * Theme.step
    scale: down ? 0.97 : 1
    onClicked: item.Do()

    background: Card {
        id: ground
        border.color: root.checked ? Theme.accent : Theme.raised
        border.width: root.checked ? 2 * Theme.line : Theme.line - 1
    }

    DeliveredEmojiView { id: emoji; root: stage; placeholder: picture }
    CustomizationUI {
        id: item
        imgAvatar: picture
        animation: emoji
        txtPrice: price
        pricePanel: price
        tglActive: root
        bg: ground
        bg0: Theme.raised
        bg00: Theme.panel
        bg1: Theme.faded(Theme.gem, 0.1)
        bg2: Theme.faded(Theme.independent, 0.1)
        bg3: Theme.panel
    }
    Item {
        id: stage
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gap }
        height: width

        DeliveredPicture { id: picture; anchors.fill: parent }
    }
    Item {
        anchors { top: stage.bottom; bottom: parent.bottom }
        width: parent.width

        Remark { id: price; anchors.centerIn: parent; iconName: "diamond"; tint: Theme.gem }
        Remark {
            anchors.centerIn: parent
            visible: !price.visible
            iconName: root.checked ? "check_circle" : "check"
            text: root.checked ? "فعال" : "دارید"
            tint: root.checked ? Theme.accent : Theme.quietText
        }
    }
}
