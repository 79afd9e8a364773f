import QtQuick
import Dravelin.Ui

Rectangle {
    property bool raised: false

    radius: Theme.radius
    color: raised ? Theme.raised : Theme.panel
    border.color: raised ? Theme.outline : Theme.raised
    border.width: Theme.line - 1
}
