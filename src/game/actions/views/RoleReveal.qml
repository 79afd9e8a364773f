import QtQuick
import Dravelin.Game
import Dravelin.Media
import Dravelin.Ui

// Covers the board while the player picks a card and learns the role.
Item {
    readonly property alias controller: binder

    visible: false

    NaghshUIBinder {
        id: binder
        cards: [card0, card1, card2, card3, card4, card5, card6, card7]
        txtTiem: countdown
        center: field
        cardScale: 2.8
        deliveredRole: delivered
    }
    SelfRoleReveal { id: delivered }
    Rectangle {
        anchors.fill: parent
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.page }
            GradientStop { position: 0.5; color: Theme.panel }
            GradientStop { position: 1; color: Theme.page }
        }
    }
    InputBlocker {}
    Column {
        anchors { left: parent.left; right: parent.right; bottom: field.top; margins: Theme.margin; bottomMargin: Theme.touch + Theme.margin }
        spacing: Theme.step

        Heading { width: parent.width; text: binder.isSeleted ? "نقش شما" : "یک کارت بردارید"; size: Theme.titleSize; centered: true }
        Paragraph {
            width: parent.width
            text: binder.isSeleted ? "آن را برای خودتان نگه دارید." : "نقش شما پشت آن پنهان است."
            quiet: true
            centered: true
        }
    }
    Item {
        id: field

        readonly property size cell: Qt.size(card0.width + Theme.gap, card0.height + Theme.margin)

        anchors.centerIn: parent
        width: 4 * cell.width - Theme.gap
        height: 2 * cell.height - Theme.margin

        component Slot: RevealCard {
            required property int place

            objectName: "btnCardSelectRole" + place
            x: place % 4 * field.cell.width
            y: Math.floor(place / 4) * field.cell.height
            opacity: picked || !binder.isSeleted ? 1 : 0
            onClicked: binder.GotoCenter(this)

            Behavior on opacity { NumberAnimation { duration: Theme.calm } }
        }

        Slot { id: card0; place: 0 }
        Slot { id: card1; place: 1 }
        Slot { id: card2; place: 2 }
        Slot { id: card3; place: 3 }
        Slot { id: card4; place: 4 }
        Slot { id: card5; place: 5 }
        Slot { id: card6; place: 6 }
        Slot { id: card7; place: 7 }
    }
    NumberDisc {
        id: countdown
        anchors { top: field.bottom; topMargin: Theme.touch; horizontalCenter: parent.horizontalCenter }
        width: Theme.touch
        size: Theme.titleSize
        hollow: true
    }
}
