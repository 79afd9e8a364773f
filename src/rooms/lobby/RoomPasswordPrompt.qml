import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

PopupDialog {
    readonly property alias handler: handler

    resources: RoomPasswordHandler { id: handler; txtPasswordRoom: password }
    title: "این اتاق رمز دارد"
    iconName: "lock"
    buttons: MainButton { objectName: "enterRoom"; text: "ورود"; onClicked: handler.Join() }
    closeText: "انصراف"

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
