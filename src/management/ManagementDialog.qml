import QtQuick
import Dravelin.Interaction
import Dravelin.Management
import Dravelin.Media
import Dravelin.Shell
import Dravelin.Ui

ModalDialog {
    id: root

    readonly property alias controller: dialog
    // A command is under way, and the next must wait.
    property bool isBusy: false

    visible: false
    resources: [
        Page { layer: Page.OverRoom; closedBy: Page.SignOut | Page.RoomEntry | Page.RoomExit },
        RoomManagementDialog { id: dialog }
    ]
    title: dialog.title
    onDismissed: dialog.Hide()
    buttons: [
        MainButton {
            objectName: "confirmManagement"; visible: dialog.hasConfirm
            enabled: dialog.canConfirm && !root.isBusy; text: "تأیید"
            onClicked: dialog.Confirm()
        },
        QuietButton { text: dialog.hasConfirm ? "انصراف" : "بستن"; onClicked: dialog.Hide() }
    ]

    InputField {
        objectName: "managementText"
        width: parent.width
        visible: dialog.hasInput
        text: dialog.input
        startsFocused: true
        maximumLength: 1024
        invalid: !dialog.canConfirm
        onTextEdited: dialog.input = text
        onAccepted: dialog.Confirm()
    }
    ScrollPane {
        width: parent.width
        height: Math.min(contentHeight, 0.55 * root.height)
        visible: dialog.rows.length > 0
        enabled: !root.isBusy
        spacing: Theme.step

        Repeater {
            model: dialog.rows

            Loader {
                id: row

                required property int index
                required property var modelData

                width: parent.width
                sourceComponent: modelData.isChoice ? choice : remark

                Component {
                    id: choice

                    GenericOption {
                        text: row.modelData.text
                        selected: row.modelData.isSelected
                        leftPadding: picture.visible ? picture.width + 2 * Theme.gap : Theme.gap
                        onClicked: dialog.Choose(row.index)

                        DeliveredPicture {
                            id: picture
                            anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
                            visible: row.modelData.picture !== ""
                            width: 9 * Theme.step
                            height: width
                            key: row.modelData.picture
                            tellsFailures: false
                        }
                    }
                }
                Component {
                    id: remark

                    Paragraph { text: row.modelData.text; size: Theme.remarkSize; quiet: true; centered: true }
                }
            }
        }
    }
}
