import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

// What may stand between a signed-in player and the main page.
Item {
    id: root

    signal backToGameChosen

    anchors.fill: parent

    References {
        target: UIManager.instance
        property Item panelAge: age
        property Item txtAgePanelAge: ageField
        property Item panelBackToGame: backToGame
    }

    Page { item: age; closedBy: Page.SignOut }
    Page { item: backToGame }

    ModalDialog {
        id: age
        visible: false
        title: "چند سال دارید؟"
        message: "سن خود را بنویسید تا اتاق‌های هم‌سن‌هایتان را ببینید."
        iconName: "cake"
        dismissible: false
        buttons: [
            MainButton { id: saveAge; objectName: "saveAge"; text: "ثبت"; onClicked: GameManager.instance.AddAge() },
            QuietButton { text: "خروج از حساب"; onClicked: GameManager.instance.Logout() }
        ]

        FormField { id: ageField; objectName: "age"; startsFocused: true; placeholderText: "سن، از 7 تا 80"; digits: true; onAccepted: saveAge.clicked() }
    }
    ModalDialog {
        id: backToGame
        visible: false
        title: "بازی ناتمام"
        message: "بازی قبلی شما شاید هنوز ادامه داشته باشد. سر میز برمی‌گردید؟"
        iconName: "replay"
        dismissible: false
        buttons: [
            MainButton { objectName: "backToGame"; text: "بازگشت به بازی"; onClicked: root.backToGameChosen() },
            QuietButton { objectName: "discardGame"; text: "رها کردن"; onClicked: GameManager.instance.DiscardLastGame() }
        ]
    }
}
