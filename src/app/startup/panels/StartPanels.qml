import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

// What can stop the start before anybody is signed in.
Item {
    id: root

    // Then it is the account that cannot be entered, and another one may get in.
    property bool versionChecked: false

    anchors.fill: parent

    component Stop: ModalDialog { visible: false; dismissible: false }
    component RetryButton: MainButton {
        property Item stop

        objectName: "retryStart"
        text: "تلاش دوباره"
        onClicked: { stop.visible = false; GameManager.instance.RunStartup() }
    }
    component QuitButton: QuietButton { text: "خروج"; onClicked: GameManager.instance.Quite() }

    References {
        target: UIManager.instance
        property Item panelMicPermission: microphone
        property Item panelInterntCheck: internet
        property Item panelDeviceFull: deviceFull
        property Item panelNewVersion: newVersion
        property Item panelNewVersion_btnUpdate: updateButton
        property Item panelNewVersion_btnIgnore: ignoreButton
    }

    Page { item: internet; closedBy: Page.SignOut }
    Page { item: deviceFull; closedBy: Page.SignOut }
    Stop {
        id: microphone
        title: "دسترسی میکروفن"
        message: "سر میز با صدای خودتان حرف می‌زنید؛ برای ادامه به میکروفن دسترسی بدهید."
        iconName: "mic"
        buttons: [
            MainButton { objectName: "allowMicrophone"; text: "اجازه می‌دهم"; onClicked: GameManager.instance.EnableMicPermissionAndRestartGame() },
            QuitButton {}
        ]
    }
    Stop {
        id: internet
        title: "ارتباط برقرار نشد"
        message: "به سرور بازی نرسیدیم. اینترنت خود را بررسی کنید و دوباره تلاش کنید."
        iconName: "wifi_off"
        tint: Theme.danger
        buttons: [RetryButton { stop: internet }, QuitButton {}]

        LinkButton {
            objectName: "otherAccount"
            width: parent.width
            visible: root.versionChecked
            text: "ورود با حساب دیگر"
            onClicked: GameManager.instance.LogoutLocalOnly()
        }
    }
    Stop {
        id: deviceFull
        title: "حافظهٔ دستگاه پر است"
        message: "برای فایل‌های بازی جا نیست. کمی جا باز کنید و دوباره تلاش کنید."
        iconName: "sd_card_alert"
        tint: Theme.danger
        buttons: [RetryButton { stop: deviceFull }, QuitButton {}]
    }
    Stop {
        id: newVersion
        title: "نسخهٔ تازه رسید"
        message: ignoreButton.visible ? "نسخهٔ تازهٔ بازی آماده است. همین حالا به‌روز کنید یا بگذارید برای بعد."
                                      : "برای ادامه باید بازی را به‌روز کنید."
        iconName: "system_update"
        buttons: [
            MainButton { id: updateButton; objectName: "update"; text: "به‌روزرسانی"; onClicked: GameManager.instance.DownloadApp() },
            QuietButton { id: ignoreButton; objectName: "ignoreUpdate"; text: "بعداً"; onClicked: GameManager.instance.StartLoad() }
        ]
    }
}
