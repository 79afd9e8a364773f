import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

// A player who asks to join the clan. A tap opens that player's card.
SocialRowButton {
    id: root

    required property PaneljoinrequestBinder requests

    height: Theme.touch + 2 * Theme.step
    subject: request.id
    onClicked: requests.ShowProfile(request.id)

    background: Card { raised: root.down }

    ItemRequestClan { id: request }
    PlayerAvatar {
        id: avatar
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: 9 * Theme.step
        key: request.avatar
        tellsFailures: false
    }
    Column {
        anchors { left: avatar.right; right: actions.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }

        RichLabel { width: parent.width; source: request.name; bold: true }
        PlainLabel { width: parent.width; text: request.day; size: Theme.remarkSize; quiet: true }
    }
    PlainLabel {
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        text: request.outcome
        size: Theme.remarkSize
        quiet: true
    }
    Row {
        id: actions
        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        visible: request.outcome === ""
        enabled: !request.busy

        LinkButton {
            id: accept
            objectName: "acceptRequest" + request.id
            text: "پذیرش"
            onClicked: root.requests.Decide(request.id, true)

            RowPress { button: accept; subject: request.id }
        }
        LinkButton {
            id: reject
            objectName: "rejectRequest" + request.id
            text: "رد"
            tint: Theme.quietText
            onClicked: root.requests.Decide(request.id, false)

            RowPress { button: reject; subject: request.id }
        }
    }
}
