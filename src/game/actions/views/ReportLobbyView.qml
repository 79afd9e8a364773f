import QtQuick
import Dravelin.Game
import Dravelin.Shell
import Dravelin.Ui

// Asks before a member of a room's lobby is reported. It fills its parent.
Item {
    id: root

    anchors.fill: parent
    visible: false

    Page { closedBy: Page.RoomExit | Page.GameStart }
    ReportLobby { id: report; txtDetail: detail }
    ModalDialog {
        title: "گزارش بازیکن"
        iconName: "flag"
        tint: Theme.danger
        onDismissed: root.visible = false
        buttons: [
            MainButton {
                text: "ارسال گزارش"
                tint: Theme.danger
                onClicked: {
                    report.SendReport()
                    root.visible = false
                }
            },
            QuietButton { text: "انصراف"; onClicked: root.visible = false }
        ]

        RichLabel { id: detail; width: parent.width; centered: true; wrapMode: Text.Wrap; maximumLineCount: 4 }
    }
}
