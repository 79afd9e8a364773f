import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

T.TextField {
    id: root

    property string iconName
    property bool password: false
    // For user names, passwords, numbers and codes.
    property bool leftToRight: password
    property bool invalid: false
    // The first field of a form takes the keys as soon as it is shown.
    property bool startsFocused: false

    implicitWidth: 5 * Theme.touch
    implicitHeight: Theme.touch
    // Padding is not mirrored: the icon stands at the right, the eye at the left.
    rightPadding: 3 * Theme.step + (iconName ? icon.width + Theme.gap : 0)
    leftPadding: password ? Theme.touch : 3 * Theme.step
    horizontalAlignment: leftToRight ? TextInput.AlignRight : TextInput.AlignLeft
    verticalAlignment: TextInput.AlignVCenter
    font.family: Theme.textFont
    font.pixelSize: Theme.textSize
    color: Theme.text
    selectionColor: Theme.accent
    selectedTextColor: Theme.accentText
    placeholderTextColor: Theme.quietText
    selectByMouse: true
    activeFocusOnTab: true
    echoMode: password && !reveal.revealed ? TextInput.Password : TextInput.Normal
    inputMethodHints: password ? Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
                    : leftToRight ? Qt.ImhPreferLatin | Qt.ImhNoAutoUppercase : Qt.ImhNone
    opacity: enabled ? 1 : Theme.disabledOpacity
    onVisibleChanged: {
        reveal.revealed = false
        // Qt leaves the focus with a hidden field, where Enter would still submit its form.
        if (!visible)
            focus = false
        else if (startsFocused)
            forceActiveFocus()
    }

    // It does not blink, so that a form that stands still draws nothing.
    cursorDelegate: Rectangle {
        width: Theme.line
        color: Theme.accent
        visible: root.activeFocus && !root.readOnly
    }
    background: Rectangle {
        radius: Theme.radius
        color: Theme.faded(Theme.page, 0.7)
        border.width: Theme.line
        border.color: root.invalid ? Theme.danger : root.activeFocus ? Theme.accent : Theme.outline

        Behavior on border.color { ColorAnimation { duration: Theme.quick } }
    }

    PlainLabel {
        x: root.leftPadding
        width: root.width - root.leftPadding - root.rightPadding
        height: root.height
        visible: root.length === 0 && root.preeditText === ""
        text: root.placeholderText
        color: root.placeholderTextColor
    }
    Icon {
        id: icon
        anchors { left: parent.left; leftMargin: 3 * Theme.step; verticalCenter: parent.verticalCenter }
        name: root.iconName
        size: 4 * Theme.step
        color: root.activeFocus ? Theme.accent : Theme.quietText
    }
    IconButton {
        id: reveal

        property bool revealed: false

        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        visible: root.password
        focusPolicy: Qt.NoFocus
        iconName: revealed ? "visibility_off" : "visibility"
        iconSize: icon.size
        tint: Theme.quietText
        onClicked: revealed = !revealed
    }
}
