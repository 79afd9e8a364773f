import QtQuick
import Dravelin.Ui

// A label that is drawn smaller where it is too long for its width, and elided only below `leastSize`. Its font stays the
// same, since each size of a font is one more to load.
Item {
    id: root

    property alias text: label.text
    property alias size: label.size
    property alias bold: label.bold
    property alias quiet: label.quiet
    property alias centered: label.centered
    property alias color: label.color
    property int leastSize: Theme.remarkSize
    property int padding: 0

    implicitWidth: label.implicitWidth + 2 * padding
    implicitHeight: label.implicitHeight * label.scale

    PlainLabel {
        id: label

        readonly property real room: root.width - 2 * root.padding
        readonly property int fittingSize: size * Math.min(1, room / Math.max(1, implicitWidth))

        anchors.centerIn: parent
        width: room / scale
        scale: Math.min(size, Math.max(root.leastSize, fittingSize)) / size
    }
}
