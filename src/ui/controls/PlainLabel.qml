import QtQuick
import Dravelin.Ui

// One line that never reads markup, and begins at the reading edge whatever its script.
Text {
    id: root

    property int size: Theme.textSize
    property alias bold: root.font.bold
    property bool quiet: false
    property bool centered: false

    textFormat: Text.PlainText
    color: quiet ? Theme.quietText : Theme.text
    font.pixelSize: size
    horizontalAlignment: centered ? Text.AlignHCenter : Text.AlignLeft
    verticalAlignment: Text.AlignVCenter
    elide: Text.ElideRight
    // Not always: the marks of ordinary words reach a little beyond their line.
    clip: Theme.isPiledUp(text)
    maximumLineCount: wrapMode === Text.NoWrap ? 1 : undefined
}
