import QtQuick
import Dravelin.App
import Dravelin.Media
import Dravelin.Ui

Card {
    implicitHeight: 14 * Theme.step

    UserAchivementUIElement { txt: title; deliveredBadge: picture }
    DeliveredPicture {
        id: picture
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: Theme.touch
        height: width
    }
    PlainLabel {
        id: title
        anchors { left: picture.right; right: parent.right; margins: Theme.gap; verticalCenter: parent.verticalCenter }
        bold: true
    }
}
