import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Ui

ModalDialog {
    title: "بررسی محدودیت"
    message: "با شمارهٔ موبایل حساب ببینید که محدود شده است یا نه، و تا کی."
    iconName: "policy"
    onDismissed: visible = false
    buttons: MainButton { id: check; objectName: "checkBan"; text: "بررسی"; onClicked: MorvaneService.instance.GetIsBanned() }
    closeText: "بستن"

    MobileField { id: mobile; objectName: "banMobile"; startsFocused: true; onAccepted: check.clicked() }
    References { target: UIManager.instance; property Item txtLoginMobileLimit: mobile }
}
