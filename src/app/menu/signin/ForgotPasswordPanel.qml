import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Ui

ModalDialog {
    id: root

    title: "فراموشی رمز عبور"
    message: "شمارهٔ موبایل حساب را بنویسید تا رمز تازه برایتان پیامک شود."
    iconName: "lock_reset"
    onDismissed: visible = false
    buttons: MainButton { id: send; objectName: "sendPassword"; text: "ارسال رمز"; onClicked: MorvaneService.instance.ForgotPassword() }
    closeText: "انصراف"

    MobileField { id: mobile; objectName: "forgotMobile"; startsFocused: true; formMessage: problem; onAccepted: send.clicked() }
    FormMessage { id: problem }
    References {
        target: UIManager.instance
        property Item panelForgotPassword: root
        property Item txtForgotMobile: mobile
        property Item txtForgotMessage: problem
    }
}
