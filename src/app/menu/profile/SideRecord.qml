import QtQuick
import Dravelin.Ui

// The games won and lost on one side.
EvenRow {
    property alias side: name.text
    property alias tint: name.color
    readonly property alias won: wins
    readonly property alias lost: losses

    width: parent.width

    PlainLabel { id: name; height: wins.height; bold: true }
    Figure { id: wins; caption: "برد"; size: Theme.textSize }
    Figure { id: losses; caption: "باخت"; size: Theme.textSize }
}
