import QtQuick
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Ui

// One item of the shop: its picture over its price, or over what the player has done with it.
PlainButton {
    id: root

    required property var record

    objectName: record.key
    checked: record.isActive
    scale: down ? 0.97 : 1

    background: Card {
        border.color: root.checked ? Theme.accent : Theme.raised
        border.width: root.checked ? 2 * Theme.line : Theme.line - 1
    }

    Item {
        id: stage
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gap }
        height: width

        DeliveredPicture {
            id: picture; anchors.fill: parent; key: root.record.key
            fillMode: root.record.group === 7 ? Picture.Crop : Picture.Fit; tellsFailures: false
        }
        LoopingEmoji { root: stage; placeholder: picture; emoji: root.record.group === 3 ? root.record.item : -1 }
    }
    Item {
        anchors { top: stage.bottom; bottom: parent.bottom }
        width: parent.width

        Remark {
            anchors.centerIn: parent
            visible: !root.record.isOwned && root.record.isForSale
            iconName: "diamond"
            text: root.record.price
            tint: Theme.gem
        }
        Remark {
            anchors.centerIn: parent
            visible: root.record.isOwned
            iconName: root.checked ? "check_circle" : "check"
            text: root.checked ? "فعال" : "دارید"
            tint: root.checked ? Theme.accent : Theme.quietText
        }
        PlainLabel {
            anchors.centerIn: parent
            visible: !root.record.isOwned && !root.record.isForSale
            text: "فروشی نیست"
            size: Theme.remarkSize
            quiet: true
        }
    }
}
