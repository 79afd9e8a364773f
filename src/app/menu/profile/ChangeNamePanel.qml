import QtQuick
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Social
import Dravelin.Ui

ModalDialog {
    id: root

    title: "تغییر نام نمایشی"
    message: "هر بار تغییر نام 100 الماس هزینه دارد."
    iconName: "edit"
    onDismissed: visible = false
    onVisibleChanged: name.text = problem.text = ""
    buttons: MainButton { id: save; objectName: "saveName"; text: "تغییر نام"; onClicked: MorvaneService.instance.UpdateDisplayName() }
    closeText: "انصراف"

    Row {
        width: parent.width

        FormField {
            id: name
            objectName: "newName"
            width: parent.width - colours.width
            startsFocused: true
            placeholderText: "نام تازه"
            iconName: "badge"
            formMessage: problem
            color: coloured.visible ? "transparent" : Theme.text
            onAccepted: save.clicked()

            // The tags of a coloured name show only while they are edited.
            RichLabel {
                id: coloured
                objectName: "colouredName"
                x: name.leftPadding
                width: name.width - name.leftPadding - name.rightPadding
                height: name.height
                visible: !name.activeFocus && name.text.includes("<color=")
                source: name.text
            }
        }
        ColoredNameEntry { id: colours; objectName: "colourName"; field: name; window: root }
    }
    FormMessage { id: problem }
    References {
        target: UIManager.instance
        property Item panelChangeDisplayname: root
        property Item txtProfileNewDisplayname: name
        property Item txtProfileDisplaynameMessage: problem
    }
}
