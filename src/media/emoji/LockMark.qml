import QtQuick
import Dravelin.Ui

// In the corner of what the account cannot send.
Icon {
    anchors { right: parent.right; bottom: parent.bottom; margins: Theme.step }
    name: "lock"
    size: Theme.textSize
    color: Theme.quietText
}
