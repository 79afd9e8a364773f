import QtQuick
import Dravelin.Ui

// A seat's number, or the seconds that are left, on a disc.
Rectangle {
    property alias text: label.text
    property alias size: label.size
    property color tint: Theme.accent
    property bool hollow: false

    width: 6 * Theme.step
    height: width
    radius: width / 2
    color: hollow ? "transparent" : tint
    border.color: tint
    border.width: Theme.line

    PlainLabel {
        id: label
        anchors.fill: parent
        color: parent.hollow ? parent.tint : Theme.accentText
        bold: true
        centered: true
    }
}
