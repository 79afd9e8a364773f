import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

Item {
    id: root

    signal closed

    anchors.fill: parent
    visible: false

    RoomNameManager {
        id: manager
        rootRoomNames: pane.rows
        roomNameItemTemplate: RoomNameRow {}
        txtNameJadid: newName
        panelEditName: renaming
        txtEditName: changedName
    }
    TitledPage {
        title: "نام‌های اتاق"
        onBack: {
            root.visible = false
            root.closed()
        }

        ColumnCard {
            id: form

            Paragraph { width: parent.width; quiet: true; text: "تا سه نام رزرو کنید. پس از تأیید مدیران می‌توانید با هر کدام اتاق بسازید." }
            InputField {
                id: newName; objectName: "newRoomName"; startsFocused: true; width: parent.width
                iconName: "label"; placeholderText: "نام تازه، دست‌کم پنج نویسه"
                onAccepted: manager.AddNewName()
            }
            MainButton { objectName: "addRoomName"; width: parent.width; text: "رزرو نام"; iconName: "add"; onClicked: manager.AddNewName() }
        }
        ListFaces {
            anchors { fill: parent; topMargin: form.height + Theme.margin }
            count: pane.count
            loading: manager.loading
            error: manager.failed ? "نام‌ها دریافت نشد." : ""
            emptyIcon: "label"
            emptyText: "هنوز نامی رزرو نکرده‌اید."
            onRetry: manager.BindDataFromServer()

            ScrollPane { id: pane; anchors.fill: parent }
        }
    }
    PopupDialog {
        id: renaming
        title: "تغییر نام"
        message: "نام تازه دوباره بازبینی می‌شود."
        buttons: MainButton { objectName: "saveRoomName"; text: "ذخیره"; onClicked: manager.SaveEditName() }
        closeText: "انصراف"

        InputField { id: changedName; objectName: "changedRoomName"; startsFocused: true; width: parent.width; onAccepted: manager.SaveEditName() }
    }
}
