import QtQuick
import Dravelin.Ui

// A dialog with yes and no; no counts as dismissing it.
ModalDialog {
    id: root

    signal accepted

    iconName: "help_outline"
    buttons: [
        MainButton { objectName: "yes"; text: "بله"; tint: root.tint; onClicked: root.accepted() },
        QuietButton { objectName: "no"; text: "خیر"; onClicked: root.dismissed() }
    ]
}
