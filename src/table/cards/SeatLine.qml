import QtQuick
import Dravelin.Table

// Holds the chairs of one row and spreads them over its length.
Item {
    required property int row
    property real seatScale: 1
    readonly property int count: children.length

    function middleOf(place: int): point {
        switch (row) {
        case TableMetrics.Outside:
            return TableMetrics.groupPlace(place, width)
        case TableMetrics.TopEnd:
        case TableMetrics.BottomEnd:
            return Qt.point(count > 1 ? place * width / (count - 1) : 0, 0)
        default:
            return Qt.point(0, (place + 0.5) * height / Math.max(1, count))
        }
    }
}
