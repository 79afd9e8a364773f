import QtQuick
import Dravelin.Chat
import Dravelin.Engine
import Dravelin.Ui

Column {
    id: root

    required property UlmarChatMessageItem message
    required property UlmarChatTheme theme
    readonly property real slope: message.imageSize.height / message.imageSize.width

    Picture {
        objectName: "preview"
        width: parent.width
        // A very high picture is shown smaller, so that its buttons stay near.
        height: hasImage ? width * Math.min(root.slope, 1.25) : 0
        visible: hasImage
        image: root.message.image
    }
    Paragraph {
        width: parent.width
        topPadding: Theme.step
        text: root.message.imageStatus
        size: Theme.remarkSize
        color: root.theme.messageMuted
    }
    Row {
        anchors.left: parent.left
        spacing: Theme.step

        ChatChip {
            objectName: "reload"
            visible: root.message.canReload
            theme: root.theme
            text: "دریافت دوباره"
            onClicked: root.message.ReloadImage()
        }
        ChatChip {
            objectName: "save"
            visible: root.message.imageSize.width > 0
            enabled: !root.message.actionPending
            theme: root.theme
            text: "ذخیره"
            onClicked: root.message.SaveImage()
        }
        ChatChip {
            objectName: "share"
            visible: root.message.imageSize.width > 0
            enabled: !root.message.actionPending
            theme: root.theme
            text: "اشتراک‌گذاری"
            onClicked: root.message.ShareImage()
        }
    }
}
