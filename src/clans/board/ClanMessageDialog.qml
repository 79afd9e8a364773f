import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// What the player may do with a message of the board.
ModalDialog {
    readonly property alias properties: message

    visible: false
    resources: PropertiesClanMessage { id: message }
    onDismissed: message.Close()
    buttons: [
        QuietButton {
            objectName: "messageSender"; visible: message.canShowProfile; text: "پروفایل"; iconName: "person"
            onClicked: message.ShowProfileUser()
        },
        MainButton {
            objectName: "deleteClanMessage"; visible: message.canDelete
            text: "حذف پیام"; iconName: "delete"; tint: Theme.danger
            onClicked: message.DeleteMessage()
        }
    ]

    RichLabel { width: parent.width; visible: source !== ""; source: message.sender; bold: true }
    RichLabel { width: parent.width; source: message.text; wrapMode: Text.Wrap; maximumLineCount: 6; quiet: true }
}
