import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

SocialRowButton {
    id: root

    implicitHeight: 22 * Theme.step
    subject: clan.clanId
    onClicked: clan.OpenClan()

    background: Card {
        raised: root.down || clan.isOwn
        border.color: clan.isOwn ? Theme.accent : Theme.raised
    }

    ItemClan {
        id: clan
        deliveredAppearance: appearance
        txtGroupName: name
        txtJoinType: joinType
        txtMemeberCount: members
        txtGameCount: games
        txtScore: score
    }
    ClanAppearanceView { id: appearance; avatar: crest.catalog; banner: banner.catalog }
    ClanBanner { id: banner; anchors { fill: parent; margins: Theme.line } opacity: 0.35 }
    ClanCrest {
        id: crest
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: 15 * Theme.step; frame: clan.colour
    }
    RichLabel {
        id: name
        anchors { left: crest.right; right: joinTag.left; top: crest.top; margins: Theme.gap; topMargin: Theme.step }
        bold: true
    }
    Rectangle {
        id: joinTag
        anchors { right: parent.right; verticalCenter: name.verticalCenter; rightMargin: Theme.gap }
        width: joinType.width + 2 * Theme.gap
        height: 4 * Theme.step
        radius: height / 2
        color: Theme.faded(Theme.page, 0.6)

        PlainLabel { id: joinType; anchors.centerIn: parent; size: Theme.remarkSize; color: Theme.accent }
    }
    Row {
        anchors { left: name.left; bottom: crest.bottom; bottomMargin: Theme.step }
        spacing: 3 * Theme.step

        Remark { id: members; iconName: "group"; tint: Theme.text }
        Remark { id: games; iconName: "casino"; tint: Theme.text }
        Remark { id: score; iconName: "star"; tint: Theme.accent }
    }
}
