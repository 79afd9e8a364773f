import QtQuick
import Dravelin.Ui

// One line that never reads markup, and begins at the reading edge whatever its script.
Text {
    property int size: Theme.textSize
    property bool bold: false
    property bool quiet: false
    property bool centered: false

    textFormat: Text.PlainText
    color: quiet ? Theme.quietText : Theme.text
    font.pixelSize: size
    font.bold: bold
    horizontalAlignment: centered ? Text.AlignHCenter : Text.AlignLeft
    verticalAlignment: Text.AlignVCenter
    elide: Text.ElideRight
    maximumLineCount: wrapMode === Text.NoWrap ? 1 : undefined
}
