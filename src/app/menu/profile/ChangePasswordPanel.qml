import QtQuick
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Ui

ModalDialog {
    id: root

    title: "تغییر رمز عبور"
    message: "رمز تازه باید دست‌کم هشت نویسه داشته باشد."
    iconName: "lock"
    onDismissed: visible = false
    onVisibleChanged: present.text = next.text = repeated.text = ""
    buttons: MainButton { id: save; objectName: "savePassword"; text: "تغییر رمز"; onClicked: MorvaneService.instance.ChangePassword() }
    closeText: "انصراف"

    FormField { id: present; objectName: "oldPassword"; startsFocused: true; placeholderText: "رمز کنونی"; password: true; onAccepted: save.clicked() }
    FormField { id: next; objectName: "newPassword"; placeholderText: "رمز تازه"; password: true; onAccepted: save.clicked() }
    FormField { id: repeated; objectName: "repeatedPassword"; placeholderText: "تکرار رمز تازه"; password: true; onAccepted: save.clicked() }
    References {
        target: UIManager.instance
        property Item panelChangePassword: root
        property Item txtChangePassOldPass: present
        property Item txtChangePassNewPass: next
        property Item txtChangePassNewPassRepeat: repeated
    }
}
