import QtQuick
import Dravelin.Game
import Dravelin.Ui

PopupDialog {
    readonly property alias controller: report

    resources: ReportWindow { id: report; txtPlayerName: player.name; txtPlayerNumber: player.number; txtRemaining: remaining.count }
    title: "گزارش بازیکن"
    iconName: "flag"
    tint: Theme.danger
    buttons: MainButton { text: "ارسال گزارش"; tint: Theme.danger; enabled: report.reason >= 0; onClicked: report.SendReport() }
    closeText: "انصراف"

    PlayerLine { id: player }
    Grid {
        width: parent.width
        columns: 2
        columnSpacing: Theme.gap

        Repeater {
            model: ReportReasons.names

            PickChip {
                required property int index
                required property string modelData

                objectName: "Toggle" + index
                width: (parent.width - Theme.gap) / 2
                text: modelData
                picked: report.reason === index
                onClicked: report.SelectReason(index)
            }
        }
    }
    CountLine { id: remaining; caption: "گزارش‌های باقی‌مانده"; tint: Theme.quietText }
}
