import QtQuick
import QtQuick.Templates as T
import Dravelin.Chat
import Dravelin.Media
import Dravelin.Ui

// All emoji, and a tab for each sticker pack of the catalogue. A tap sends the picture as a message of its own.
Rectangle {
    id: root

    required property UlmarChatTheme theme
    // A sticker pack, or 0 for the emoji.
    property int tab: 0

    signal emojiChosen(int emoji)
    signal stickerChosen(int pack, string key)

    color: theme.surface

    Item {
        ChatPickerCatalog { id: catalog }
        StickerPackPreview { id: pack; pack: root.tab || -1 }
    }
    ListView {
        id: tabs
        anchors { top: parent.top; topMargin: Theme.step }
        width: parent.width
        height: Theme.touch
        leftMargin: Theme.gap
        rightMargin: Theme.gap
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        spacing: Theme.step
        model: [0, ...catalog.packs]

        delegate: ChatChip {
            required property int modelData

            objectName: "pickerTab" + modelData
            theme: root.theme
            text: modelData === 0 ? "اموجی" : "پک " + modelData
            opacity: root.tab === modelData ? 1 : 0.6
            onClicked: root.tab = modelData
        }
    }
    PlainLabel {
        id: remark
        anchors { top: tabs.bottom; left: parent.left; right: parent.right; leftMargin: Theme.gap; rightMargin: Theme.gap }
        text: catalog.emoji.length + catalog.packs.length > 0 ? "هر پیام، یک اموجی یا استیکر" : "تصاویر هنوز آماده نیستند."
        size: Theme.remarkSize
        centered: true
        color: root.theme.muted
    }
    GridView {
        id: grid
        anchors { top: remark.bottom; bottom: parent.bottom; left: parent.left; right: parent.right; margins: Theme.step }
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        cellWidth: Math.floor(width / 4)
        cellHeight: cellWidth
        cacheBuffer: 0
        model: root.tab === 0 ? catalog.emoji : pack.stickers

        T.ScrollIndicator.vertical: ScrollMark {}

        delegate: PlainButton {
            id: cell

            required property int index
            required property var modelData
            readonly property bool isEmoji: root.tab === 0

            objectName: "picture" + index
            width: grid.cellWidth
            height: width
            onClicked: isEmoji ? root.emojiChosen(modelData) : root.stickerChosen(root.tab, modelData)

            DeliveredPicture {
                anchors { fill: parent; margins: Theme.step }
                key: cell.isEmoji ? "emoji-preview/" + cell.modelData : cell.modelData
            }
        }
    }
}
