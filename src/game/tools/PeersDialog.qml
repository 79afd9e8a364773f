import QtQuick
import Dravelin.Game
import Dravelin.Table
import Dravelin.Ui

RoomListDialog {
    id: dialog

    resources: PeersList {
        id: list
        rootPeersItem: dialog.rows
        onRequested: dialog.awaitAnswer()
        onAnswered: dialog.stopWaiting()
        templatePeersItem: Item {
            width: parent?.width ?? 0
            height: row.height

            PeersItem { id: peer; txtId: number; txtUsername: row }
            ListRow {
                id: row
                verticalPadding: Theme.step
                focusPolicy: Qt.NoFocus
                leading: PlainLabel { id: number; width: TableMetrics.marker; centered: true; quiet: true }

                LinkButton { visible: !peer.isOwn; text: "اخراج"; tint: Theme.danger; onClicked: peer.Kick() }
            }
        }
    }
    title: "حاضران در اتاق"
    emptyText: "کسی به اتاق وصل نیست."
    onRetry: list.ShowPeersConnectedPanel()
}
