import QtQuick
import Dravelin.Social
import Dravelin.Ui

// Puts a coloured name together and writes it into `field`.
ModalDialog {
    id: root

    required property Item field

    signal closed

    resources: ColoredNameEditor { id: editor; target: root.field; partText: partField }
    title: "نام رنگی"
    onDismissed: editor.isPartOpen ? editor.ClosePart() : root.closed()
    buttons: [
        MainButton {
            objectName: "applyColoredName"
            text: "گذاشتن در کادر نام"
            visible: !editor.isPartOpen
            enabled: editor.error === ""
            onClicked: if (editor.Apply()) root.closed()
        },
        QuietButton { visible: !editor.isPartOpen; text: "بستن"; onClicked: root.closed() }
    ]

    Card {
        width: parent.width
        height: 1.6 * Theme.touch
        raised: true

        RichLabel {
            anchors { left: parent.left; right: parent.right; top: parent.top; bottom: count.top; margins: Theme.gap; bottomMargin: 0 }
            source: editor.preview
            size: Theme.headingSize
            bold: true
            centered: true
        }
        PlainLabel {
            id: count
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.step; bottomMargin: Theme.gap }
            text: editor.length + " از ۱۲۰ نویسه"
            size: Theme.remarkSize
            quiet: true
            centered: true
        }
    }
    FormMessage { objectName: "coloredProblem"; text: editor.error }

    Column {
        width: parent.width
        spacing: Theme.step
        visible: !editor.isPartOpen

        Repeater {
            model: editor.parts

            ListRow {
                required property int index
                required property var modelData

                objectName: "namePart" + index
                width: parent.width
                text: modelData.text
                titleLabel.color: modelData.color
                onClicked: editor.Edit(index)

                PlainLabel { text: "ویرایش"; size: Theme.remarkSize; quiet: true }
            }
        }
        QuietButton { objectName: "addNamePart"; width: parent.width; text: "افزودن بخش"; iconName: "add"; onClicked: editor.Edit(-1) }
    }
    Column {
        width: parent.width
        spacing: Theme.gap
        visible: editor.isPartOpen

        FormField {
            id: partField; objectName: "namePartText"; startsFocused: true; placeholderText: "متن این بخش"
            onTextEdited: editor.PreviewDraft()
            onAccepted: editor.Save()
        }
        Grid {
            anchors.horizontalCenter: parent.horizontalCenter
            columns: 5

            Repeater {
                model: editor.palette

                PlainButton {
                    id: colour

                    required property string modelData
                    readonly property bool chosen: editor.color === modelData

                    objectName: "colour" + modelData
                    width: Theme.touch
                    height: width
                    onClicked: editor.Pick(modelData)

                    Rectangle {
                        anchors { fill: parent; margins: (colour.chosen ? 1.5 : 3) * Theme.step }
                        radius: width / 2
                        color: "#" + colour.modelData
                        border { width: colour.chosen ? 2 * Theme.line : 0; color: Theme.accent }
                    }
                    Icon { anchors.centerIn: parent; visible: colour.chosen; name: "check"; color: Theme.accentText }
                }
            }
        }
        EvenRow {
            width: parent.width

            MainButton { objectName: "saveNamePart"; text: "تأیید"; onClicked: editor.Save() }
            QuietButton { objectName: "deleteNamePart"; visible: editor.editing >= 0; text: "حذف"; tint: Theme.danger; onClicked: editor.Delete() }
            QuietButton { text: "انصراف"; onClicked: editor.ClosePart() }
        }
    }
}
