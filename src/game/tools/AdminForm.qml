import QtQuick
import Dravelin.Game
import Dravelin.Table
import Dravelin.Ui

PopupDialog {
    resources: AdminPanel { id: panel; tgls: [remove, silence, ban]; txtPlayerName: name }
    title: "مدیریت بازیکن"
    onVisibleChanged: remove.checked = true
    buttons: MainButton { text: "انجام"; onClicked: panel.SendWork() }
    closeText: "انصراف"

    NamePlate { id: name; anchors.horizontalCenter: parent.horizontalCenter; maximumWidth: parent.width }
    Column {
        width: parent.width

        ChoiceChip { id: remove; width: parent.width; autoExclusive: true; checked: true; text: "بیرون کردن از اتاق" }
        ChoiceChip { id: silence; width: parent.width; autoExclusive: true; text: "بستن میکروفن" }
        ChoiceChip { id: ban; width: parent.width; autoExclusive: true; text: "اخراج و منع ورود" }
    }
}
