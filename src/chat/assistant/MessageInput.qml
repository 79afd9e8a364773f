import QtQuick
import QtQuick.Templates as T
import Dravelin.Chat
import Dravelin.Ui

// Where the player writes, between the buttons for the commands and for sending. Enter sends too.
Item {
    id: root

    required property UlmarChatTheme theme
    required property UlmarChatView view
    required property UlmarChatCommandMenu commands
    readonly property alias field: edit

    implicitHeight: Math.max(Theme.touch, box.height + 2 * Theme.step) + hint.height

    ChatIconButton {
        id: menu
        objectName: "commandMenu"
        anchors { left: parent.left; leftMargin: Theme.step; bottom: hint.top }
        theme: root.theme
        kind: root.commands.isOpen ? UlmarChatIcon.Close : UlmarChatIcon.Menu
        ground: root.theme.chip
        tint: root.theme.chipText
        onClicked: root.commands.Toggle()
    }
    Rectangle {
        id: box
        anchors { left: menu.right; right: send.left; bottom: hint.top; bottomMargin: Theme.step }
        height: Math.min(edit.implicitHeight, 3 * Theme.touch)
        radius: Theme.radius
        color: root.theme.input
        border.width: Theme.line
        border.color: root.view.isInputWrong ? root.theme.error : edit.activeFocus ? root.theme.accent : "transparent"

        Flickable {
            anchors.fill: parent
            clip: true
            boundsBehavior: Flickable.StopAtBounds

            T.TextArea.flickable: T.TextArea {
                id: edit
                objectName: "messageInput"
                implicitHeight: Math.max(Theme.touch - 2 * Theme.step, contentHeight + topPadding + bottomPadding)
                topPadding: 26
                bottomPadding: topPadding
                leftPadding: 3 * Theme.step
                rightPadding: leftPadding
                textFormat: TextEdit.PlainText
                wrapMode: TextEdit.Wrap
                horizontalAlignment: TextEdit.AlignLeft
                selectByMouse: true
                activeFocusOnTab: true
                font.pixelSize: Theme.textSize
                color: root.theme.text
                selectionColor: root.theme.accent
                selectedTextColor: root.theme.onAccent
                cursorDelegate: Rectangle { width: Theme.line; color: root.theme.text; visible: edit.activeFocus }
                onTextChanged: root.view.OnInputChanged()
                onPressed: root.view.OnInputSelected()
                Keys.onPressed: event => {
                    const isEnter = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
                    if (isEnter && !(event.modifiers & Qt.ShiftModifier)) {
                        event.accepted = true
                        root.view.SendInput()
                    }
                }

                PlainLabel {
                    x: edit.leftPadding
                    width: edit.width - 2 * x
                    height: edit.height
                    visible: edit.length === 0 && edit.preeditText === ""
                    text: "پیام خود را بنویسید"
                    color: root.theme.muted
                }
            }
        }
    }
    ChatIconButton {
        id: send
        objectName: "send"
        anchors { right: parent.right; rightMargin: Theme.step; bottom: hint.top }
        enabled: root.view.canSendInput
        theme: root.theme
        kind: UlmarChatIcon.Send
        ground: root.theme.accent
        tint: root.theme.onAccent
        onClicked: root.view.SendInput()
    }
    // Also keeps the buttons clear of the window's grip.
    PlainLabel {
        id: hint
        objectName: "inputHint"
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: Theme.touch; rightMargin: Theme.touch }
        height: 4 * Theme.step
        verticalAlignment: Text.AlignTop
        text: root.view.inputHint
        size: Theme.remarkSize
        color: root.view.isInputWrong ? root.theme.error : root.theme.muted
    }
}
