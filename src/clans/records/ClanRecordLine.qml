import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// A record of the clan that has no picture.
SocialRowButton {
    id: root

    required property var record
    required property ClanRecordsPanel records

    objectName: "record" + record.key
    subject: record.key
    height: texts.height + 2 * Theme.gap
    enabled: record.userId > 0 && !records.pages.loading
    onClicked: records.RowClicked(record.key)

    background: Card { raised: root.down }

    Column {
        id: texts
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gap; leftMargin: 3 * Theme.step; rightMargin: 3 * Theme.step }
        spacing: Theme.step / 2

        PlainLabel { width: parent.width; text: root.record.heading; textFormat: root.record.userId > 0 ? Text.StyledText : Text.PlainText; bold: true }
        Paragraph { width: parent.width; text: root.record.detail; textFormat: Text.StyledText; size: Theme.remarkSize; quiet: true }
    }
}
