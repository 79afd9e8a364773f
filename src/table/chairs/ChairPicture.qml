import QtQuick
import Dravelin.Media
import Dravelin.Table
import Dravelin.Ui

// A chair under a seat's avatar, facing the table, with its back showing behind the player.
DeliveredPicture {
    property int row
    readonly property point towards: TableMetrics.towardsTable(row)

    fallback: Placeholders.chair
    tellsFailures: false
    x: (TableMetrics.seat - width) / 2 - towards.x * Theme.gap
    y: TableMetrics.avatarY - height / 2 - towards.y * Theme.gap
    width: TableMetrics.chair
    height: width
    rotation: Math.atan2(towards.y, towards.x) * 180 / Math.PI
}
