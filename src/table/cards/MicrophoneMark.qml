import QtQuick
import Dravelin.Table
import Dravelin.Ui

// On the player's own card: the microphone is closed, or locked. An open one has the mark of all who speak.
Rectangle {
    id: root

    required property LobbyItem owner
    readonly property bool isLocked: owner.microphone === LobbyItem.Locked

    width: 4 * Theme.step
    height: width
    visible: owner.isMine && owner.microphone !== LobbyItem.Open
    radius: width / 2
    color: Theme.page
    border.color: isLocked ? Theme.danger : Theme.accent
    border.width: Theme.line

    Icon { anchors.centerIn: parent; name: root.isLocked ? "mic_off" : "mic_none"; size: 0.6 * root.width; color: root.border.color }
}
