import QtQuick
import Dravelin.Game
import Dravelin.Shell
import Dravelin.Ui

// Asks before a member of a room's lobby is reported. It fills its parent.
PopupDialog {
    id: root

    resources: [
        Page { closedBy: Page.RoomExit | Page.GameStart },
        ReportLobby { id: report; txtDetail: root.messageLabel }
    ]
    title: "گزارش بازیکن"
    iconName: "flag"
    tint: Theme.danger
    buttons: MainButton {
        text: "ارسال گزارش"
        tint: Theme.danger
        onClicked: {
            report.SendReport()
            root.visible = false
        }
    }
    closeText: "انصراف"
}
