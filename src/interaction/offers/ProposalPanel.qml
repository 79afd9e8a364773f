import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

GenericPopup {
    id: root

    readonly property alias panel: proposal

    title: "تنظیم دفاعیه"
    timeLeft: proposal.timeLeft
    resources: ZiveProposalPanel {
        id: proposal
        templateLauncher: ToolbarButton { text: "تنظیم دفاعیه"; iconName: "balance"; onClicked: proposal.Open() }
    }
    onClosed: proposal.Close()

    Repeater {
        model: 4

        GenericField {
            id: field

            required property int index
            readonly property var row: proposal.rows[index]

            caption: row?.caption ?? ""
            options: row?.options ?? []
            perLine: 3
            room: root.room

            GenericOption {
                required property var modelData

                width: field.optionWidth
                leastHeight: field.optionHeight
                horizontalPadding: field.optionPadding
                verticalPadding: Theme.line
                text: modelData.text
                enabled: field.row.canAct
                onClicked: proposal.Choose(field.index, modelData.value)
            }
        }
    }
    Paragraph { width: parent.width; visible: text !== ""; text: proposal.status; color: Theme.accent; centered: true }
}
