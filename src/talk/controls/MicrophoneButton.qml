import QtQuick
import Dravelin.Table
import Dravelin.Talk
import Dravelin.Ui

// Tells at a glance whether the microphone is open, closed or locked. An open one swells with the voice. While one is
// opening a press takes that back, so it must not look closed.
ButtonBase {
    id: root

    readonly property int microphone: MicrophoneRight.instance.microphone
    readonly property bool isOpen: microphone === LobbyItem.Open
    readonly property bool isLocked: microphone === LobbyItem.Locked
    readonly property bool isOpening: ZVoip.instance.isOpening

    objectName: "btnMic"
    enabled: MicrophoneRight.instance.isFree
    implicitWidth: Theme.touch
    horizontalPadding: 0
    opacity: 1
    iconName: isOpen || isOpening ? "mic" : isLocked ? "mic_off" : "mic_none"
    iconSize: Theme.iconSize
    ink: isOpen ? Theme.accentText : isOpening ? Theme.success : isLocked ? Theme.quietText : Theme.accent

    PushButton { onMicrophoneToggled: ZVoip.instance.DoService() }

    background: Item {
        Rectangle {
            anchors.centerIn: parent
            width: disc.width + (visible ? 3 * Theme.step * Math.min(1, Math.sqrt(ZVoip.instance.levelFrame) * 1.4) : 0)
            height: width
            visible: root.isOpen
            radius: width / 2
            color: Theme.faded(Theme.success, 0.4)

            Behavior on width { NumberAnimation { duration: Theme.quick / 2 } }
        }
        Rectangle {
            id: disc
            anchors.centerIn: parent
            width: root.height - Theme.gap
            height: width
            radius: width / 2
            color: root.isOpen ? Theme.success : root.isLocked ? "transparent" : root.down ? Theme.outline : Theme.raised
            border.color: root.isOpen || root.isOpening ? Theme.success : root.isLocked ? Theme.outline : Theme.accent
            border.width: Theme.line
        }
        Rectangle {
            x: disc.x + disc.width - width
            y: disc.y + disc.height - height
            width: 4 * Theme.step
            height: width
            visible: root.isLocked
            radius: width / 2
            color: Theme.danger

            Icon { anchors.centerIn: parent; name: "lock"; size: Theme.remarkSize; color: Theme.accentText }
        }
    }
}
