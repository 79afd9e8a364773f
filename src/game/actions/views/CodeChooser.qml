import QtQuick
import Dravelin.Game
import Dravelin.Ui

// The four codes of a bomb.
Row {
    id: root

    required property QtObject prompt

    width: parent.width
    spacing: Theme.step

    Repeater {
        id: codes
        model: 4

        PickChip {
            required property int index

            objectName: "code" + index
            width: (root.width + root.spacing) / codes.count - root.spacing
            text: index + 1
            size: Theme.headingSize
            picked: root.prompt.selectedItem === index
            onClicked: root.prompt.setItem(index)
        }
    }
}
