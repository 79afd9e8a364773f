import QtQuick
import Dravelin.Kept
import Dravelin.Media
import Dravelin.Ui

PopupDialog {
    resources: BuyPanel { id: panel; imgBuyCutomization: picture; txtBuyCutomization: price; btnBuyCutomization: buy }
    title: buy.enabled ? "این آیتم را می‌خرید؟" : "این آیتم فعلاً فروشی نیست"
    buttons: MainButton { id: buy; objectName: "buy"; text: "خرید"; onClicked: panel.Buy() }
    closeText: "انصراف"

    DeliveredPicture { id: picture; anchors.horizontalCenter: parent.horizontalCenter; width: 24 * Theme.step; height: width }
    CurrencyChip { id: price; anchors.horizontalCenter: parent.horizontalCenter }
}
