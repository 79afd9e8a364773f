pragma Singleton
import QtQuick
import Dravelin.Ui

// The sizes and rows that the table, its chairs and its cards agree on.
QtObject {
    enum SeatRow { LeftSide, BottomEnd, RightSide, TopEnd, Outside }

    // A seat is a square; the avatar stands above its middle, over the name.
    readonly property int seat: 17 * Theme.step
    readonly property int avatar: 10 * Theme.step
    readonly property int avatarY: 7 * Theme.step
    readonly property int chair: 14 * Theme.step
    readonly property int marker: 6.5 * Theme.step
    readonly property int plate: 3.75 * Theme.step
    readonly property int tagSize: Theme.remarkSize - Theme.step / 2

    readonly property int firstModerator: 16
    readonly property int firstFurther: 18
    readonly property int groupColumns: 5

    function inkOn(ground: color): color {
        return ground.r * 0.3 + ground.g * 0.6 + ground.b * 0.1 > 0.5 ? Theme.accentText : Theme.text
    }

    // Which way the table lies from a seat of that row.
    function towardsTable(row: int): point {
        return [Qt.point(1, 0), Qt.point(0, -1), Qt.point(-1, 0), Qt.point(0, 1)][row] ?? Qt.point(0, -1)
    }

    // The middle of a place in the group area below the table.
    function groupPlace(place: int, width: real): point {
        return Qt.point(width - (place % groupColumns + 0.5) * width / groupColumns,
                        (Math.floor(place / groupColumns) + 0.5) * (seat + Theme.gap))
    }
}
