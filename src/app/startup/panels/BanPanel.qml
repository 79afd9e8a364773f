import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

// Tells a banned player at the sign-in until when, and anybody who asks for that at the login panel.
ModalDialog {
    id: root

    property bool signedIn: false

    title: "حساب محدود شده است"
    message: "این حساب تا زمان زیر نمی‌تواند بازی کند."
    iconName: "block"
    tint: Theme.danger
    dismissible: !signedIn
    onDismissed: visible = false
    buttons: [
        QuietButton { visible: root.signedIn; text: "خروج از حساب"; onClicked: GameManager.instance.Logout() },
        QuietButton { objectName: "closeBan"; visible: !root.signedIn; text: "بستن"; onClicked: root.dismiss() }
    ]

    References { target: UIManager.instance; property Item panelBan: root; property Item txtBanDate: date }
    Page { item: root; closedBy: Page.SignOut }
    Heading { id: date; width: parent.width; color: Theme.danger; centered: true }
}
