import QtQuick
import Dravelin.Ui

// A yes/no question that stays hidden until its `manager` asks it.
Item {
    property alias title: dialog.title
    property alias text: dialog.message
    property alias iconName: dialog.iconName
    property alias tint: dialog.tint
    readonly property alias manager: confirm

    anchors.fill: parent
    visible: false

    ConfirmManager { id: confirm }
    QuestionDialog { id: dialog; message: "آیا مطمئن هستید؟"; onAccepted: confirm.Yes(); onDismissed: confirm.No() }
}
