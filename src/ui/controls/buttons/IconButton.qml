import QtQuick
import Dravelin.Ui

ButtonShell {
    id: root

    property bool filled: false

    ink: checked ? Theme.accentText : tint
    Accessible.name: SpokenIconNames.texts[iconName] ?? text

    contentItem: Item {
        Icon { anchors.centerIn: parent; visible: !root.busy; name: root.iconName; size: root.iconSize; color: root.ink }
    }
    background: Item {
        Rectangle {
            anchors.centerIn: parent
            width: Math.min(parent.width, parent.height) - Theme.gap
            height: width
            radius: width / 2
            color: root.checked ? Theme.accent
                 : root.down ? Theme.outline
                 : root.filled || root.hovered ? Theme.raised : "transparent"
        }
    }
}
