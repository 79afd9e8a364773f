import QtQuick
import Dravelin.Social
import Dravelin.Ui

// Stands beside the field of a name, and opens the editor of coloured names for it over `window`.
IconButton {
    id: root

    required property Item field
    required property Item window

    iconName: "palette"
    filled: true
    onClicked: editor.active = true
    onVisibleChanged: if (!visible) editor.active = false

    Loader {
        id: editor
        parent: root.window
        anchors.fill: parent
        active: false
        sourceComponent: ColoredNameDialog { field: root.field; onClosed: editor.active = false }
    }
}
