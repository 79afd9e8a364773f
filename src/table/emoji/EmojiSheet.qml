import QtQuick
import Dravelin.Media
import Dravelin.Shell
import Dravelin.Table
import Dravelin.Ui

// The emoji and stickers of a room page. The swipe pad opens it; what was sent closes it.
PopupDialog {
    id: root

    property bool game: false
    readonly property var ownedPacks: picker.ownedPacks

    resources: [
        EmoiPanel { deliveredPicker: emojis },
        EmojiPickerController { id: emojis },
        ReactionPickerController { id: picker }
    ]
    title: picker.selectedPack ? "یک استیکر بفرستید" : "یک ایموجی بفرستید"
    Component.onCompleted: if (UIManager.instance) UIManager.instance[game ? "emojiPanel" : "emojiPanelLobby"] = root

    ListView {
        width: parent.width
        height: Theme.touch
        visible: picker.packs.length > 0
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        spacing: Theme.gap
        model: [0, ...picker.packs]

        delegate: ReactionTab {
            required property int modelData

            objectName: "stickerPack" + modelData
            pack: modelData
            chosen: picker.selectedPack === pack
            locked: pack !== 0 && !root.ownedPacks.includes(pack)
            onClicked: {
                picker.SelectPack(pack)
                // Its previews stop while it is hidden.
                if (pack === 0)
                    emojis.Refresh()
            }
        }
    }
    Item {
        width: parent.width
        height: emojiGrid.heightOf(4)

        ScrollArea {
            id: scroll
            anchors.fill: parent
            contentHeight: emojiGrid.height
            visible: picker.selectedPack === 0
            onVisibleChanged: contentY = 0

            EmojiGrid { id: emojiGrid; width: scroll.width; emoji: picker.emoji }
            MoreBelow { view: scroll }
        }
        StickerGrid {
            anchors.fill: parent
            visible: picker.selectedPack !== 0
            pack: picker.selectedPack || -1
            picks: true
            locked: !root.ownedPacks.includes(picker.selectedPack)
            chosen: picker.selectedSticker
            onPicked: key => picker.Choose(key)
        }
    }
}
