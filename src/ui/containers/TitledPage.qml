import QtQuick
import Dravelin.Engine
import Dravelin.Ui

// A full-screen page. Its owner answers `back`, which the button and the back key both send.
Rectangle {
    id: root

    default property alias content: inner.data
    property alias title: heading.text
    property alias actions: actionRow.data
    property bool canGoBack: true
    property real padding: Theme.margin
    readonly property alias body: inner
    readonly property alias titleLabel: heading

    signal back

    anchors.fill: parent
    gradient: Gradient {
        GradientStop { position: 0; color: Theme.panel }
        GradientStop { position: 0.25; color: Theme.page }
    }

    InputBlocker {}
    PopupWindow {}
    Entrance { id: entrance }
    BackHandler { enabled: root.canGoBack; onBack: root.back() }

    Item {
        id: header
        anchors { left: parent.left; right: parent.right; margins: 3 * Theme.step }
        height: Theme.head

        IconButton {
            id: arrow
            objectName: "back"
            anchors { left: parent.left; verticalCenter: parent.verticalCenter }
            visible: root.canGoBack
            iconName: "arrow_forward"
            filled: true
            onClicked: root.back()
        }
        FittedLabel {
            id: heading
            anchors {
                left: root.canGoBack ? arrow.right : parent.left
                right: actionRow.left
                margins: Theme.step
                verticalCenter: parent.verticalCenter
            }
            size: Theme.titleSize
            leastSize: Theme.headingSize
            bold: true
        }
        Row {
            id: actionRow
            anchors { right: place.isTaken ? place.left : parent.right; verticalCenter: parent.verticalCenter }
            width: visibleChildren.length > 0 ? implicitWidth : 0
        }
        QuickAccessPlace {
            id: place
            anchors { right: parent.right; rightMargin: -header.anchors.margins; verticalCenter: parent.verticalCenter }
            width: Theme.touch
            height: width
        }
    }
    Item {
        id: inner
        anchors { left: parent.left; right: parent.right; top: header.bottom; bottom: parent.bottom }
        anchors { margins: root.padding; topMargin: Theme.step; bottomMargin: root.padding + Stage.keyboardHeight }
        opacity: entrance.progress
    }
}
