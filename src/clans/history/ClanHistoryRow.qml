import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

Card {
    implicitHeight: 15 * Theme.step

    ClanMembershipHistoryUielement { deliveredAppearance: appearance; txt: name; txtJoinDate: joined; txtLeftDate: departed; txtJoinGameDount: games }
    ClanAppearanceView { id: appearance; avatar: crest.catalog; banner: banner.catalog }
    ClanBanner { id: banner; anchors { fill: parent; margins: Theme.line } opacity: 0.35 }
    ClanCrest { id: crest; anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter } width: 11 * Theme.step }
    RichLabel {
        id: name
        anchors { left: crest.right; right: games.left; top: crest.top; margins: Theme.gap; topMargin: Theme.step / 2 }
        bold: true
    }
    Row {
        anchors { left: name.left; bottom: crest.bottom; bottomMargin: Theme.step / 2 }
        spacing: 3 * Theme.step

        Remark { id: joined; iconName: "person_add" }
        Remark { id: departed; iconName: "logout" }
    }
    Figure { id: games; anchors { right: parent.right; margins: Theme.gap; verticalCenter: parent.verticalCenter } width: Theme.touch; caption: "بازی" }
}
