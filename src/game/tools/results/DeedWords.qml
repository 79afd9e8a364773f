import QtQuick
import Dravelin.Ui

// A deed told in words.
Rectangle {
    property alias text: label.text

    width: Math.min(label.implicitWidth + 2 * Theme.gap, parent?.width ?? 0)
    height: 5 * Theme.step
    radius: height / 2
    color: Theme.faded(Theme.accent, 0.14)

    PlainLabel {
        id: label
        anchors { fill: parent; leftMargin: Theme.gap; rightMargin: Theme.gap }
        size: Theme.remarkSize
        centered: true
    }
}
