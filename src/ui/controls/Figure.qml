import QtQuick
import Dravelin.Ui

// A number over what it counts.
Column {
    id: root

    property alias text: number.text
    property alias caption: remark.text
    property alias tint: number.color
    property alias size: number.size

    PlainLabel { id: number; width: root.width; size: Theme.headingSize; bold: true; centered: true }
    PlainLabel { id: remark; width: root.width; size: Theme.remarkSize; quiet: true; centered: true }
}
