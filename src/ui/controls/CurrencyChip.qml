import QtQuick
import Dravelin.Ui

Rectangle {
    id: root

    enum Kind { Gem, Key, Cup }

    property int kind: CurrencyChip.Gem
    property alias text: amount.text
    readonly property color tint: [Theme.gem, Theme.key, Theme.cup][kind]

    implicitWidth: row.width + 2 * Theme.gap
    implicitHeight: 7 * Theme.step
    radius: height / 2
    color: Theme.faded(Theme.page, 0.7)
    border.color: Theme.faded(tint, 0.4)
    border.width: Theme.line - 1

    Row {
        id: row
        anchors.centerIn: parent
        spacing: Theme.step

        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: ["diamond", "vpn_key", "emoji_events"][root.kind]
            size: 4 * Theme.step
            color: root.tint
        }
        PlainLabel { id: amount; anchors.verticalCenter: parent.verticalCenter; text: "0"; bold: true }
    }
}
