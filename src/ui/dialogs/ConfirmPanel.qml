import QtQuick
import Dravelin.Ui

// A yes/no question that stays hidden until its `manager` asks it.
Item {
    readonly property alias manager: confirm

    anchors.fill: parent
    visible: false

    ConfirmManager { id: confirm }
    QuestionDialog {
        title: confirm.title
        message: confirm.text || "آیا مطمئن هستید؟"
        iconName: confirm.iconName || "help_outline"
        tint: confirm.isDangerous ? Theme.danger : Theme.accent
        yes: confirm.yes || "بله"
        no: confirm.yes ? "انصراف" : "خیر"
        onAccepted: confirm.Yes()
        onDismissed: confirm.No()
    }
}
