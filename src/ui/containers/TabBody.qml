import QtQuick
import Dravelin.Ui

// What stands below a tab strip while one of its tabs is chosen.
Item {
    required property TabStrip strip
    required property int index

    anchors { left: parent.left; right: parent.right; top: strip.bottom; bottom: parent.bottom; topMargin: Theme.gap }
    visible: strip.currentIndex === index
}
