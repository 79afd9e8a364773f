import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

Item {
    ItemAchivementClan { deliveredBadge: picture; txtTitle: title }
    DeliveredPicture { id: picture; anchors.horizontalCenter: parent.horizontalCenter; width: 11 * Theme.step; height: width; tellsFailures: false }
    PlainLabel {
        id: title
        anchors { top: picture.bottom; topMargin: Theme.step }
        width: parent.width; size: Theme.remarkSize; centered: true; wrapMode: Text.Wrap; maximumLineCount: 2
    }
}
