import QtQuick
import Dravelin.Clans
import Dravelin.Game
import Dravelin.Media
import Dravelin.Ui

// What the player may do with a clan's member.
ModalDialog {
    id: root

    readonly property alias properties: member
    // Further tiles of the newer clan window.
    readonly property alias entries: tiles
    // The newer clan window changes one membership at a time.
    property bool isChanging: false

    visible: false
    resources: PropertiesClanMember { id: member }
    onDismissed: member.Close()

    Item {
        width: parent.width
        height: Theme.touch

        PlayerAvatar { id: avatar; anchors.left: parent.left; width: Theme.touch; key: member.avatar; tellsFailures: false }
        Column {
            anchors { left: avatar.right; right: close.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }

            RichLabel { width: parent.width; source: member.name; size: Theme.headingSize; bold: true }
            PlainLabel { width: parent.width; text: member.role; size: Theme.remarkSize; quiet: true }
        }
        IconButton { id: close; anchors.right: parent.right; iconName: "close"; onClicked: member.Close() }
    }
    Grid {
        id: tiles
        width: parent.width
        columns: 3
        spacing: Theme.step
        enabled: !member.busy

        ActionTile { objectName: "memberProfile"; text: "پروفایل"; iconName: "person"; tint: Theme.gem; onClicked: member.ShowProfileUser() }
        ActionTile {
            objectName: "removeMember"; visible: member.canRemove; enabled: !root.isChanging
            text: "اخراج"; iconName: "highlight_off"; tint: Theme.danger
            onClicked: member.RemoveFromGroup()
        }
    }
    PlainLabel { visible: member.canChangeRank; width: parent.width; text: "نقش در کلن"; size: Theme.remarkSize; quiet: true }
    Grid {
        width: parent.width
        visible: member.canChangeRank
        columns: 3
        spacing: Theme.step
        enabled: !member.busy && !root.isChanging

        ActionTile { text: "لیدر"; iconName: "stars"; lit: member.rank === 1; onClicked: member.SetAsLeader() }
        ActionTile { text: "کولیدر"; iconName: "star"; lit: member.rank === 2; onClicked: member.SetAsCoLeader() }
        ActionTile { text: "وی آی پی"; iconName: "favorite"; lit: member.rank === 3; onClicked: member.SetAsVIP() }
        ActionTile { text: "کاربر ارشد"; iconName: "verified_user"; lit: member.rank === 4; onClicked: member.SetAsArshad() }
        ActionTile { text: "عضو عادی"; iconName: "person_outline"; lit: member.rank === 5; onClicked: member.SetAsNormal() }
    }
}
