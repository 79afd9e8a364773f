import QtQuick
import Dravelin.Ui

// What a form has to say about what was typed; it takes no room while there is nothing.
Paragraph {
    property bool isGoodNews: false

    width: parent.width
    visible: text !== ""
    color: isGoodNews ? Theme.success : Theme.danger
    centered: true
}
