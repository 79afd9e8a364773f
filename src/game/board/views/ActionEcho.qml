import QtQuick
import Dravelin.Game
import Dravelin.Ui

// One row of the board's echoes. A tap closes it.
Item {
    id: root

    signal closed

    width: parent?.width ?? 0
    height: Math.max(Theme.touch - Theme.gap, detail.height + Theme.gap)

    PanelActionLoopBack { id: echo; txtDetail: detail; txtNumber: seat; txtTime: countdown }
    Card { anchors.fill: parent; color: Theme.faded(Theme.panel, 0.92); border.color: Theme.outline }
    NumberDisc {
        id: seat
        anchors { left: parent.left; leftMargin: Theme.step; verticalCenter: parent.verticalCenter }
        hollow: echo.fromViewer

        Icon { anchors.centerIn: parent; visible: echo.fromViewer; name: "visibility"; size: Theme.margin; color: seat.tint }
    }
    RichLabel {
        id: detail
        anchors { left: seat.right; right: corner.left; margins: Theme.step; verticalCenter: parent.verticalCenter }
        size: Theme.remarkSize
        isSentence: true
        wrapMode: Text.Wrap
    }
    Icon {
        id: corner
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        name: countdown.visible ? "" : "close"
        size: Theme.margin
        color: Theme.quietText

        PlainLabel { id: countdown; anchors.fill: parent; quiet: true; centered: true }
    }
    PlainButton { objectName: "closeEcho"; anchors.fill: parent; onClicked: root.closed() }
}
