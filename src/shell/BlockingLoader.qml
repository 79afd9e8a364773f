import QtQuick
import Dravelin.Engine
import Dravelin.Ui

// Holds back pointer and keys while a call is under way. It is seen only when the wait is long enough to notice.
Item {
    id: root

    property Item focusBefore

    anchors.fill: parent
    visible: false
    onVisibleChanged: {
        if (visible) {
            focusBefore = Window.activeFocusItem
            forceActiveFocus()
        } else if (activeFocus) {
            focus = false
            if (keys.Reaches(focusBefore))
                focusBefore.forceActiveFocus()
        }
    }
    Keys.onPressed: event => event.accepted = true

    InputBlocker {}
    BackHandler { id: keys }
    Rectangle {
        anchors.fill: parent
        color: Theme.scrim

        SequentialAnimation on opacity {
            running: root.visible

            PropertyAction { value: 0 }
            PauseAnimation { duration: Theme.quick }
            NumberAnimation { to: 1; duration: Theme.calm; easing.type: Theme.easing }
        }
        Spinner { anchors.centerIn: parent; size: Theme.touch }
    }
}
