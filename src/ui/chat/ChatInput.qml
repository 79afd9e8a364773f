import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// Where the player writes, between the buttons for a menu and for sending. Enter sends too.
Item {
    id: root

    required property UlmarChatTheme theme
    property bool canSend: false
    // The field keeps its text.
    property bool isLocked: false
    property bool hasMenu: true
    property int menuKind: UlmarChatIcon.Menu
    property bool isMenuOpen: false
    // Under the field.
    property string hint: ""
    property bool isWrong: false
    readonly property alias field: edit

    signal menuChosen
    signal sent
    signal edited
    signal selected

    implicitHeight: Math.max(Theme.touch, box.height + 2 * Theme.step) + remark.height

    ChatIconButton {
        id: menu
        objectName: "chatMenu"
        anchors { left: parent.left; leftMargin: Theme.step; bottom: remark.top }
        width: visible ? implicitWidth : Theme.step
        visible: root.hasMenu
        theme: root.theme
        kind: root.isMenuOpen ? UlmarChatIcon.Close : root.menuKind
        ground: root.theme.chip
        tint: root.theme.chipText
        onClicked: root.menuChosen()
    }
    Rectangle {
        id: box
        anchors { left: menu.right; right: send.left; bottom: remark.top; bottomMargin: Theme.step }
        height: Math.min(edit.implicitHeight, 3 * Theme.touch)
        radius: Theme.radius
        color: root.theme.input
        border.width: Theme.line
        border.color: root.isWrong ? root.theme.error : edit.activeFocus ? root.theme.accent : "transparent"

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
                readOnly: root.isLocked
                selectByMouse: true
                activeFocusOnTab: true
                font.family: Theme.textFont
                font.pixelSize: Theme.textSize
                color: readOnly ? root.theme.muted : root.theme.text
                selectionColor: root.theme.accent
                selectedTextColor: root.theme.onAccent
                cursorDelegate: Rectangle { width: Theme.line; color: root.theme.text; visible: edit.activeFocus && !edit.readOnly }
                onTextChanged: root.edited()
                // Qt leaves the focus with a hidden field, where Enter would still send.
                onVisibleChanged: if (!visible) focus = false
                onPressed: root.selected()
                Keys.onPressed: event => {
                    const isEnter = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
                    if (isEnter && !(event.modifiers & Qt.ShiftModifier)) {
                        event.accepted = true
                        root.sent()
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
        anchors { right: parent.right; rightMargin: Theme.step; bottom: remark.top }
        enabled: root.canSend
        theme: root.theme
        kind: UlmarChatIcon.Send
        ground: root.theme.accent
        tint: root.theme.onAccent
        onClicked: root.sent()
    }
    // Also keeps the buttons clear of the window's grip.
    PlainLabel {
        id: remark
        objectName: "inputHint"
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: Theme.touch; rightMargin: Theme.touch }
        height: 4 * Theme.step
        verticalAlignment: Text.AlignTop
        text: root.hint
        size: Theme.remarkSize
        color: root.isWrong ? root.theme.error : root.theme.muted
    }
}
