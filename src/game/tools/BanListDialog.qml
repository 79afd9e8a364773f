import QtQuick
import Dravelin.Game
import Dravelin.Ui

RoomListDialog {
    id: dialog

    resources: UserBanlistManager {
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
    title: "اخراج‌شدگان"
    emptyText: "کسی از این اتاق اخراج نشده است."
    onRetry: list.Request()
}
