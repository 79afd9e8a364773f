import QtQuick
import Dravelin.Kept
import Dravelin.Media
import Dravelin.Ui

Item {
    id: root

    anchors.fill: parent
    visible: false

    BuyPanel { id: panel; imgBuyCutomization: picture; txtBuyCutomization: price; btnBuyCutomization: buy }
    ModalDialog {
        title: buy.enabled ? "این آیتم را می‌خرید؟" : "این آیتم فعلاً فروشی نیست"
        onDismissed: root.visible = false
        buttons: [
            MainButton { id: buy; objectName: "buy"; text: "خرید"; onClicked: panel.Buy() },
            QuietButton { text: "انصراف"; onClicked: root.visible = false }
        ]

        DeliveredPicture { id: picture; anchors.horizontalCenter: parent.horizontalCenter; width: 24 * Theme.step; height: width }
        CurrencyChip { id: price; anchors.horizontalCenter: parent.horizontalCenter }
    }
}
