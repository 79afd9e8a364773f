import QtQuick
import Dravelin.Ui

// What a form has to say about what was typed; it takes no room while there is nothing.
Paragraph {
    width: parent.width
    visible: text !== ""
    color: Theme.danger
    centered: true
}
