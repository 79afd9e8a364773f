import QtQuick
import Dravelin.Ui

ModalDialog {
    resources: UiPageDialog { id: pageDialog; number: field; error: problem }
    z: 1000
    title: "رفتن به صفحه"
    iconName: "find_in_page"
    onDismissed: pageDialog.Dismiss()
    buttons: [
        MainButton { text: "رفتن"; onClicked: pageDialog.Submit() },
        QuietButton { text: "انصراف"; onClicked: pageDialog.Dismiss() }
    ]

    InputField {
        id: field
        objectName: "pageNumber"
        width: parent.width
        leftToRight: true
        inputMethodHints: Qt.ImhDigitsOnly
        placeholderText: "شمارهٔ صفحه"
        invalid: problem.text !== ""
        onAccepted: pageDialog.Submit()
    }
    Paragraph { id: problem; width: parent.width; visible: text !== ""; size: Theme.remarkSize; color: Theme.danger }
}
