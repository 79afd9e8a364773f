import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

Card {
    implicitHeight: 15 * Theme.step

    ClanMembershipHistoryUielement { txt: name; imgAvatar: crest; txtJoinDate: joined; txtLeftDate: departed; txtJoinGameDount: games }
    DeliveredPicture {
        id: crest
        anchors { left: parent.left; top: parent.top; bottom: parent.bottom; margins: Theme.gap }
        width: height
    }
    PlainLabel { id: name; anchors { left: crest.right; right: games.left; top: crest.top; margins: Theme.gap; topMargin: Theme.step } bold: true }
    Row {
        anchors { left: name.left; bottom: crest.bottom; bottomMargin: Theme.step }
        spacing: 3 * Theme.step

        Remark { id: joined; iconName: "person_add" }
        Remark { id: departed; iconName: "logout" }
    }
    Figure { id: games; anchors { right: parent.right; margins: Theme.gap; verticalCenter: parent.verticalCenter } width: Theme.touch; caption: "بازی" }
}
