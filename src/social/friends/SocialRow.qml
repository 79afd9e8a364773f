import QtQuick
import Dravelin.Media
import Dravelin.Social
import Dravelin.Ui

// A player in one of the lists; in one's own, with what can be done.
SocialRowButton {
    id: root

    required property var record
    required property SocialPanel lists

    height: Theme.touch + 2 * Theme.step
    subject: record.key
    enabled: !lists.busy
    onClicked: lists.ProfileClicked(record.id)

    background: Card { raised: root.down }

    PlayerAvatar {
        id: avatar
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: 9 * Theme.step
        key: root.record.avatar
        tellsFailures: false
    }
    Column {
        anchors { left: avatar.right; right: actions.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }

        RichLabel { width: parent.width; source: root.record.name; bold: true }
        PlainLabel { width: parent.width; text: root.record.detail; size: Theme.remarkSize; quiet: true }
    }
    Row {
        id: actions
        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        visible: root.lists.isOwn
        width: visible ? implicitWidth : 0

        LinkButton {
            id: primary
            objectName: "rowPrimary" + root.record.id
            text: root.lists.primaryLabel
            tint: root.lists.isRequests ? Theme.accent : Theme.quietText
            onClicked: root.lists.RowAction(root.record.key, true)

            RowPress { button: primary; subject: root.record.key }
        }
        LinkButton {
            id: secondary
            objectName: "rowSecondary" + root.record.id
            visible: text !== ""
            text: root.lists.secondaryLabel
            tint: root.lists.isRequests ? Theme.quietText : Theme.accent
            onClicked: root.lists.RowAction(root.record.key, false)

            RowPress { button: secondary; subject: root.record.key }
        }
    }
}
