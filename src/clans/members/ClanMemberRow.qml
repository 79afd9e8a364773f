import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

// A clan's member; a tap asks for what can be done.
SocialRowButton {
    id: root

    signal tapped(int id)

    height: Theme.touch + 2 * Theme.step
    subject: member.id
    onClicked: tapped(member.id)

    background: Card { raised: root.down }

    ItemClanMember { id: member }
    PlayerAvatar {
        id: avatar
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: 9 * Theme.step
        key: member.avatar
        tellsFailures: false
    }
    Column {
        anchors { left: avatar.right; right: role.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }

        RichLabel { width: parent.width; source: member.name; bold: true }
        PlainLabel { width: parent.width; visible: text !== ""; text: member.responsibility; size: Theme.remarkSize; quiet: true }
    }
    PlainLabel {
        id: role
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        text: member.role
        size: Theme.remarkSize
        color: member.isLeading ? Theme.accent : Theme.quietText
    }
}
