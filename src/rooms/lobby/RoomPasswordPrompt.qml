import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

Item {
    id: root

    readonly property alias handler: handler

    anchors.fill: parent
    visible: false

    RoomPasswordHandler { id: handler; txtPasswordRoom: password }
    ModalDialog {
        title: "این اتاق رمز دارد"
        iconName: "lock"
        onDismissed: root.visible = false
        buttons: [
            MainButton { objectName: "enterRoom"; text: "ورود"; onClicked: handler.Join() },
            QuietButton { text: "انصراف"; onClicked: root.visible = false }
        ]

        InputField {
            id: password
            objectName: "roomPassword"
            startsFocused: true
            width: parent.width
            placeholderText: "رمز اتاق"
            password: true
            onAccepted: handler.Join()
        }
    }
}
