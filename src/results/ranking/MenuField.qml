import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// Shows what is chosen, and opens the menu of choices.
T.AbstractButton {
    id: root

    implicitHeight: Theme.touch
    rightPadding: 3 * Theme.step
    leftPadding: Theme.iconSize + Theme.gap
    focusPolicy: Qt.TabFocus
    opacity: enabled ? 1 : Theme.disabledOpacity

    contentItem: PlainLabel { text: root.text }
    background: Card {
        raised: root.enabled
        border.color: root.down || root.visualFocus ? Theme.accent : Theme.outline
    }

    Icon {
        anchors { right: parent.right; rightMargin: Theme.step; verticalCenter: parent.verticalCenter }
        visible: root.enabled; name: "expand_more"; color: Theme.quietText
    }
}
