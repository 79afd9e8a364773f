import QtQuick
import Dravelin.Ui

// The disc of an ability: its emblem on the colour of its tone.
Rectangle {
    id: root

    property alias emblem: icon.name
    // An Ability::Tone.
    property int tone
    readonly property color tint: [Theme.danger, Theme.success, Theme.gem, Theme.independent, Theme.accent][tone]

    width: Theme.touch
    height: width
    radius: width / 2
    color: tint
    border.color: Qt.darker(tint, 1.7)
    border.width: Math.round(width / 22)

    Rectangle {
        anchors { fill: parent; margins: 2 * root.border.width }
        radius: width / 2
        color: "transparent"
        border.color: Theme.faded(Theme.text, 0.5)
        border.width: Theme.line
    }
    Icon { id: icon; anchors.centerIn: parent; size: Math.round(root.width / 2); color: Theme.accentText }
}
