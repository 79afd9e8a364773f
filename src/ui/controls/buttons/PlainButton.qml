import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// A button without a look of its own. Tab reaches it and marks it; a press leaves the focus with the field that has it.
T.AbstractButton {
    id: root

    focusPolicy: Qt.TabFocus

    // On its edge, since lists cut off what lies beside their rows.
    FocusRing { anchors.margins: 0; z: 1; radius: Theme.radius; visible: root.visualFocus }
}
