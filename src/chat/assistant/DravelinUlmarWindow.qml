import QtQuick
import Dravelin.Chat
import Dravelin.Engine
import Dravelin.Ui

// Floats around the point where it stands.
Item {
    id: root

    signal disconnectChosen

    UlmarChatTheme { id: colours }
    FloatingChatWindow { frame: panel }
    UlmarChatView {
        id: view
        conversation: messages
        messageInput: input.field
        messageTemplate: MessageRow { theme: colours }
        commandMenu: commands.controller
        onMessageAdded: scroll.follow()
    }

    Rectangle {
        id: panel
        objectName: "assistantWindow"
        radius: Theme.radius
        color: colours.surface

        BackHandler { onBack: root.visible = false }
        InputBlocker {}
        Item {
            id: header
            objectName: "Connection"
            width: parent.width
            height: Theme.touch + Theme.gap

            Rectangle { width: parent.width; height: parent.height + radius; radius: panel.radius; color: colours.header }
            Column {
                anchors { left: parent.left; right: buttons.left; leftMargin: Theme.margin; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }

                PlainLabel { width: parent.width; text: "Ulmar"; size: Theme.headingSize; bold: true; color: colours.headerText }
                PlainLabel { objectName: "connection"; width: parent.width; text: view.connectionText; size: Theme.remarkSize; color: colours.headerMuted }
            }
            Row {
                id: buttons
                anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }

                ChatIconButton {
                    objectName: "theme"
                    theme: colours
                    kind: colours.isDark ? UlmarChatIcon.Sun : UlmarChatIcon.Moon
                    onClicked: colours.Toggle()
                }
                ChatChip { objectName: "disconnect"; theme: colours; text: "قطع اتصال"; onClicked: root.disconnectChosen() }
                ChatIconButton { objectName: "closeAssistant"; theme: colours; kind: UlmarChatIcon.Close; onClicked: root.visible = false }
            }
        }
        Item {
            anchors { top: header.bottom; bottom: commands.top }
            width: parent.width
            clip: true

            UlmarChatBackdrop { anchors.fill: parent; isDark: colours.isDark }
            UlmarChatWallpaper { anchors.fill: parent; color: colours.pattern }
            ConversationScroll {
                id: scroll
                anchors.fill: parent
                contentHeight: messages.height

                Column { id: messages; width: scroll.width; topPadding: Theme.step; bottomPadding: Theme.step }
            }
        }
        CommandMenu {
            id: commands
            anchors.bottom: input.top
            width: parent.width
            theme: colours
        }
        ChatInput {
            id: input
            anchors.bottom: parent.bottom
            width: parent.width
            theme: colours
            canSend: view.canSendInput
            isMenuOpen: commands.controller.isOpen
            hint: view.inputHint
            isWrong: view.isInputWrong
            onMenuChosen: commands.controller.Toggle()
            onSent: view.SendInput()
            onEdited: view.OnInputChanged()
            onSelected: view.OnInputSelected()
        }
        // Sets the window off from a page of the same colour.
        Rectangle {
            anchors.fill: parent
            radius: panel.radius
            color: "transparent"
            border.width: Theme.line
            border.color: Theme.faded(colours.headerMuted, 0.4)
        }
    }
}
