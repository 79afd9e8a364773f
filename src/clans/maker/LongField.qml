import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// For a text of several lines; it grows with them.
T.TextArea {
    id: root

    width: parent ? parent.width : 0
    implicitHeight: Math.max(1.5 * Theme.touch, contentHeight + topPadding + bottomPadding)
    padding: 3 * Theme.step
    textFormat: TextEdit.PlainText
    wrapMode: TextEdit.Wrap
    horizontalAlignment: TextEdit.AlignLeft
    font.family: Theme.textFont
    font.pixelSize: Theme.textSize
    color: Theme.text
    selectionColor: Theme.accent
    selectedTextColor: Theme.accentText
    selectByMouse: true
    activeFocusOnTab: true
    // Qt leaves the focus with a hidden field.
    onVisibleChanged: if (!visible) focus = false

    cursorDelegate: Rectangle { width: Theme.line; color: Theme.accent; visible: root.activeFocus }
    background: Rectangle {
        radius: Theme.radius
        color: Theme.faded(Theme.page, 0.7)
        border { width: Theme.line; color: root.activeFocus ? Theme.accent : Theme.outline }
    }

    Paragraph {
        x: root.leftPadding
        y: root.topPadding
        width: root.width - root.leftPadding - root.rightPadding
        visible: root.length === 0 && root.preeditText === ""
        text: root.placeholderText
        quiet: true
    }
}
