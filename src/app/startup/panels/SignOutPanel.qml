import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

// The question before a sign-out.
ModalDialog {
    id: root

    title: "خروج از حساب"
    message: "از این حساب در همهٔ دستگاه‌ها خارج می‌شوید."
    iconName: "logout"
    tint: Theme.danger
    onDismissed: visible = false
    buttons: MainButton { objectName: "confirmSignOut"; text: "خروج"; tint: Theme.danger; onClicked: { root.dismiss(); GameManager.instance.Logout() } }
    closeText: "انصراف"

    References { target: GameManager.instance; property Item panelSignOut: root }
    Page { item: root; closedBy: Page.SignOut }
}
