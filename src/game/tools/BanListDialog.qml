import QtQuick
import Dravelin.Game
import Dravelin.Ui

Item {
    id: page

    anchors.fill: parent
    visible: false

    UserBanlistManager {
        id: list
        root: dialog.rows
        onRequested: dialog.awaitAnswer()
        onAnswered: dialog.stopWaiting()
        templateBanlItem: Item {
            width: parent?.width ?? 0
            height: row.height

            BanListItem { id: banned; txtUsername: row }
            ListRow {
                id: row
                verticalPadding: Theme.step
                focusPolicy: Qt.NoFocus

                LinkButton { text: "رفع اخراج"; onClicked: banned.RemoveFromBan() }
            }
        }
    }
    RoomListDialog {
        id: dialog
        title: "اخراج‌شدگان"
        emptyText: "کسی از این اتاق اخراج نشده است."
        onDismissed: page.visible = false
        onRetry: list.Request()
    }
}
