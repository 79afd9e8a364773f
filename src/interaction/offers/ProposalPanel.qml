import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

GenericPopup {
    id: root

    readonly property alias panel: proposal

    title: "تنظیم دفاعیه"
    timeLeft: proposal.timeLeft
    iconName: "balance"
    resources: ZiveProposalPanel {
        id: proposal
        templateLauncher: ToolbarButton { text: "تنظیم دفاعیه"; iconName: "balance"; onClicked: proposal.Open() }
    }
    buttons: QuietButton { text: "بستن"; onClicked: root.closed() }
    onClosed: proposal.Close()

    Repeater {
        model: 4

        GenericField {
            id: field

            required property int index
            readonly property var row: proposal.rows[index]

            caption: row?.caption ?? ""
            perLine: Math.max(1, Math.min(4, row?.options.length ?? 0))

            Repeater {
                model: field.row?.options

                GenericOption {
                    required property var modelData

                    text: modelData.text
                    enabled: field.row.canAct
                    onClicked: proposal.Choose(field.index, modelData.value)
                }
            }
        }
    }
    Paragraph { width: parent.width; visible: text !== ""; text: proposal.status; color: Theme.accent; centered: true }
}
