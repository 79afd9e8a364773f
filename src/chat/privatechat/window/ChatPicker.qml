import QtQuick
import QtQuick.Templates as T
import Dravelin.Chat
import Dravelin.Media
import Dravelin.Ui

// All emoji, and a tab for each sticker pack of the catalogue. A tap sends the picture as a message of its own.
Rectangle {
    id: root

    required property UlmarChatTheme theme
    property int tab: 0
    readonly property int packCount: 4

    signal emojiChosen(int emoji)
    signal stickerChosen(int pack, string key)

    color: theme.surface

    Row {
        id: tabs
        anchors { top: parent.top; topMargin: Theme.step; horizontalCenter: parent.horizontalCenter }
        spacing: Theme.step

        Repeater {
            model: root.packCount + 1

            ChatChip {
                required property int index
                objectName: "pickerTab" + index
                theme: root.theme
                text: index === 0 ? "اموجی" : "بستهٔ " + index
                opacity: root.tab === index ? 1 : 0.6
                onClicked: root.tab = index
            }
        }
    }
    GridView {
        id: grid
        anchors { top: tabs.bottom; bottom: parent.bottom; left: parent.left; right: parent.right; margins: Theme.step }
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        cellWidth: Math.floor(width / 4)
        cellHeight: cellWidth
        cacheBuffer: 0
        model: root.tab === 0 ? 16 : pack.stickers

        T.ScrollIndicator.vertical: ScrollMark {}

        delegate: T.AbstractButton {
            id: cell

            required property int index
            required property var modelData
            readonly property bool isEmoji: root.tab === 0

            objectName: "picture" + index
            width: grid.cellWidth
            height: width
            onClicked: isEmoji ? root.emojiChosen(index) : root.stickerChosen(root.tab, modelData)

            DeliveredPicture {
                anchors { fill: parent; margins: Theme.step }
                key: cell.isEmoji ? "emoji-preview/" + cell.index : cell.modelData
            }
        }
    }
    Item {
        StickerPackPreview { id: pack; pack: root.tab }
    }
}
