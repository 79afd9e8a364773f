import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// A setting's name with its switch at the end of the row. Qt's own Switch would also take a swipe over the page for a tap.
T.CheckBox {
    id: root

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Theme.touch
    leftPadding: indicator.width + (text ? Theme.gap : 0)
    focusPolicy: Qt.TabFocus
    opacity: enabled ? 1 : Theme.disabledOpacity

    contentItem: PlainLabel { text: root.text }
    indicator: Rectangle {
        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        width: Theme.touch
        height: 6 * Theme.step
        radius: height / 2
        color: root.checked ? Theme.accent : Theme.outline

        Behavior on color { ColorAnimation { duration: Theme.quick } }

        Rectangle {
            x: root.checked == root.mirrored ? y : parent.width - width - y
            y: 3 * Theme.line
            width: parent.height - 2 * y
            height: width
            radius: width / 2
            scale: root.down ? 1.12 : 1
            color: root.checked ? Theme.accentText : Theme.quietText

            Behavior on x { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }
        }
        FocusRing { visible: root.visualFocus; radius: height / 2 }
    }
}
