import QtQuick
import Dravelin.Ui

ButtonBase {
    id: root

    property bool filled: false

    ink: checked ? Theme.accentText : tint
    iconSize: Theme.iconSize
    horizontalPadding: 0
    Accessible.name: SpokenIconNames.texts[iconName] ?? text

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
