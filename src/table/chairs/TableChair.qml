import QtQuick
import Dravelin.Table
import Dravelin.Ui

// A numbered chair.
Item {
    id: root

    property int place
    // Knows where each of its places is.
    readonly property SeatLine line: parent as SeatLine
    readonly property point middle: line?.middleOf(place) ?? Qt.point(0, 0)

    x: middle.x - width / 2
    y: middle.y - height / 2
    width: TableMetrics.seat
    height: width
    scale: line?.seatScale ?? 1

    ChairItem { id: chair; txtNumber: number; imgChair: picture }
    ChairPicture { id: picture; row: chair.row }
    Rectangle {
        readonly property real reach: TableMetrics.avatar / 2 + (chair.row === TableMetrics.Outside ? Theme.gap : 3 * Theme.step)

        x: (root.width - width) / 2 + (chair.isLeftSide ? -1 : 1) * reach
        y: TableMetrics.avatarY - height / 2
        width: 4 * Theme.step
        height: width
        radius: width / 2
        color: Theme.page
        border.color: Theme.outline
        border.width: Theme.line - 1

        PlainLabel { id: number; anchors.centerIn: parent; size: Theme.remarkSize; bold: true }
    }
}
