import QtQuick
import QtQuick.Templates as T
import Dravelin.Clans
import Dravelin.Ui

// The records that are shown as cards, three in a row.
GridView {
    id: root

    required property ClanRecordsPanel records

    clip: true
    boundsBehavior: Flickable.StopAtBounds
    cacheBuffer: 0
    reuseItems: true
    cellWidth: Math.floor(width / 3)
    // An achievement that can be claimed has a button, too.
    cellHeight: (records.section === ClanRecordsPanel.Achievements ? 69 : 62) * Theme.step
    model: visible ? records.rows : null

    T.ScrollIndicator.vertical: ScrollMark {}

    delegate: Item {
        id: cell

        required property var record

        width: root.cellWidth
        height: root.cellHeight

        ClanRecordCard {
            anchors { fill: parent; margins: Theme.step / 2 }
            record: cell.record
            records: root.records
        }
    }
}
