import QtQuick
import Dravelin.Media
import Dravelin.Shell
import Dravelin.Table
import Dravelin.Ui

// The emoji panel of a room page. The swipe pad opens it; sending an emoji closes it.
Item {
    id: root

    property bool game: false

    anchors.fill: parent
    visible: false
    Component.onCompleted: if (UIManager.instance) UIManager.instance[game ? "emojiPanel" : "emojiPanelLobby"] = root

    EmoiPanel { deliveredPicker: picker }
    EmojiPickerController { id: picker }
    ModalDialog {
        title: "یک شکلک بفرستید"
        onDismissed: root.visible = false

        EmojiGrid { width: parent.width }
    }
}
