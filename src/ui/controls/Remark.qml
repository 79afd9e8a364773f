import QtQuick
import Dravelin.Ui

// A small fact behind its icon.
Row {
    id: root

    property alias iconName: icon.name
    property alias text: label.text
    property color tint: Theme.quietText

    spacing: Theme.step / 2

    Icon { id: icon; anchors.verticalCenter: parent.verticalCenter; size: Theme.textSize; color: root.tint }
    PlainLabel { id: label; size: Theme.remarkSize; color: root.tint }
}
