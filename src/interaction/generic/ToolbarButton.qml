import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// Opens something from a tray of the board. It stands there like a token, but is no offer.
T.Button {
    id: root

    property string iconName

    width: 15 * Theme.step
    height: Theme.touch + 2 * Theme.margin
    focusPolicy: Qt.TabFocus
    hoverEnabled: Application.styleHints.useHoverEffects
    opacity: enabled ? 1 : Theme.disabledOpacity

    background: Item {
        Rectangle {
            anchors.centerIn: parent
            width: Theme.touch
            height: width
            radius: Theme.radius
            color: root.down ? Theme.outline : root.hovered ? Qt.lighter(Theme.raised, 1.15) : Theme.raised
            border.color: Theme.outline
            border.width: Theme.line

            Icon { anchors.centerIn: parent; name: root.iconName; color: Theme.accent }
            FocusRing { visible: root.visualFocus }
        }
    }
    contentItem: Item {
        FittedLabel {
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            text: root.text
            size: Theme.remarkSize
            bold: true
            centered: true
            leastSize: 2 * Theme.step
        }
    }
}
