import QtQuick
import Dravelin.Ui

// A dialog with yes and no; no counts as dismissing it.
ModalDialog {
    id: root

    property alias yes: yesButton.text
    property alias no: noButton.text

    signal accepted

    iconName: "help_outline"
    buttons: [
        MainButton { id: yesButton; objectName: "yes"; text: "بله"; tint: root.tint; onClicked: root.accepted() },
        QuietButton { id: noButton; objectName: "no"; text: "خیر"; onClicked: root.dismissed() }
    ]
}
