import QtQuick
import Dravelin.Game
import Dravelin.Table
import Dravelin.Ui

Item {
    id: root

    anchors.fill: parent
    visible: false
    onVisibleChanged: remove.checked = true

    AdminPanel { id: panel; tgls: [remove, silence, ban]; txtPlayerName: name }
    ModalDialog {
        title: "مدیریت بازیکن"
        onDismissed: root.visible = false
        buttons: [
            MainButton { text: "انجام"; onClicked: panel.SendWork() },
            QuietButton { text: "انصراف"; onClicked: root.visible = false }
        ]

        NamePlate { id: name; anchors.horizontalCenter: parent.horizontalCenter; maximumWidth: parent.width }
        Column {
            width: parent.width

            ChoiceChip { id: remove; width: parent.width; autoExclusive: true; checked: true; text: "بیرون کردن از اتاق" }
            ChoiceChip { id: silence; width: parent.width; autoExclusive: true; text: "بستن میکروفن" }
            ChoiceChip { id: ban; width: parent.width; autoExclusive: true; text: "اخراج و منع ورود" }
        }
    }
}
