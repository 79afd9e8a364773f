import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

ModalDialog {
    readonly property alias manager: board

    resources: [
        Page { layer: Page.Stop },
        MessageBoardManager { id: board; img: picture; loader: spinner; btnExit: close; txtError: failure; btnView: view }
    ]
    title: "تابلوی پیام‌ها"
    dismissible: close.visible
    onDismissed: board.CloseBoard()
    buttons: [
        MainButton { id: view; objectName: "viewMessage"; visible: false; text: "مشاهده"; iconName: "open_in_new" },
        QuietButton { id: close; objectName: "closeMessage"; text: "بستن"; onClicked: board.CloseBoard() }
    ]

    Item {
        width: parent.width
        height: 7 * Theme.touch

        Picture { id: picture; objectName: "messagePicture"; anchors.fill: parent }
        Spinner { id: spinner; anchors.centerIn: parent }
        EmptyState { id: failure; anchors.centerIn: parent; iconName: "broken_image"; tint: Theme.danger; text: "تصویر این پیام دریافت نشد." }
    }
}
