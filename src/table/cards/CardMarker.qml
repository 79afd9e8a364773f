import QtQuick
import Dravelin.Table
import Dravelin.Ui

// A disc with an icon, a short text or both that pops up beside a card. A card has a dozen and seldom shows any, so what
// stands on one is made when it is first seen.
Rectangle {
    id: root

    property point middle
    property string iconName
    property string text
    property color ink: TableMetrics.inkOn(color)

    x: middle.x - width / 2
    y: middle.y - height / 2
    width: TableMetrics.marker
    height: width
    radius: height / 2
    visible: false
    scale: 0.5 + ((face.item as Entrance)?.progress ?? 1) / 2
    border.color: Theme.text
    border.width: Theme.line

    Loader {
        id: face
        anchors.fill: parent
        active: visible || item
        sourceComponent: Entrance {
            Icon {
                id: icon
                anchors { centerIn: parent; horizontalCenterOffset: root.text ? -label.width / 2 : 0 }
                name: root.iconName
                size: 0.6 * root.height
                color: root.ink
            }
            PlainLabel {
                id: label
                anchors { centerIn: parent; horizontalCenterOffset: root.iconName ? icon.width / 2 : 0 }
                text: root.text
                size: Theme.headingSize
                bold: true
                color: root.ink
            }
        }
    }
}
