import QtQuick
import Dravelin.Chat
import Dravelin.Engine
import Dravelin.Ui

// Floats around the point where it stands: the list of conversations, or one of them.
Item {
    id: root

    readonly property alias controller: view
    readonly property alias list: conversationScroll
    signal profileChosen(var userId)

    UlmarChatTheme { id: colours }
    FloatingChatWindow { frame: panel }
    PrivateChatWindow {
        id: view
        messages: messageRows
        conversations: conversationRows
        measureRow: measure
        input: input.field
        onCloseRequested: root.visible = false
        onInputReplaced: input.field.cursorPosition = input.field.length
    }

    Rectangle {
        id: panel
        objectName: "privateChat"
        radius: Theme.radius
        color: colours.surface

        BackHandler { onBack: view.GoBack() }
        InputBlocker {}
        Item {
            id: header
            objectName: "Connection"
            width: parent.width
            height: Theme.touch + Theme.gap

            Rectangle { width: parent.width; height: parent.height + radius; radius: panel.radius; color: colours.header }
            ChatIconButton {
                id: toList
                objectName: "chatList"
                anchors { left: parent.left; leftMargin: Theme.step; verticalCenter: parent.verticalCenter }
                visible: view.selected > 0 || !view.isListShown
                theme: colours
                kind: UlmarChatIcon.Menu
                onClicked: view.ToggleList()
            }
            Column {
                anchors {
                    left: toList.visible ? toList.right : parent.left; right: buttons.left
                    leftMargin: toList.visible ? Theme.step : Theme.margin
                    rightMargin: Theme.gap; verticalCenter: parent.verticalCenter
                }

                RichLabel {
                    width: parent.width; source: view.isListShown ? "گفتگوهای خصوصی" : view.peerName
                    bold: true; size: Theme.headingSize; color: colours.headerText
                }
                Paragraph {
                    objectName: "chatStatus"; width: parent.width; text: view.status; size: Theme.remarkSize
                    lineHeight: 0.9; maximumLineCount: 2; elide: Text.ElideRight; color: colours.headerMuted
                }
            }
            Row {
                id: buttons
                anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }

                ChatChip {
                    objectName: "archiveChat"; visible: !view.isListShown
                    enabled: view.canArchive; theme: colours; text: "حذف گفتگو"
                    onClicked: view.ConfirmArchive()
                }
                ChatChip { objectName: "refreshChat"; visible: view.isListShown; theme: colours; text: "به‌روزرسانی"; onClicked: view.Refresh() }
                ChatIconButton { objectName: "closeChat"; theme: colours; kind: UlmarChatIcon.Close; onClicked: root.visible = false }
            }
        }
        Item {
            anchors { top: header.bottom; bottom: parent.bottom; bottomMargin: Theme.touch / 2 }
            width: parent.width
            visible: view.isListShown
            clip: true

            ListFaces {
                anchors.fill: parent
                count: view.conversationCount
                loading: count === 0 && view.isListOpen && view.listError === ""
                error: view.listError
                emptyIcon: "forum"
                emptyText: "هنوز گفتگویی ندارید. از فهرست دوستان شروع کنید."
                ink: colours.muted
                onRetry: view.Refresh()

                Flickable { id: conversationScroll; anchors.fill: parent; boundsBehavior: Flickable.StopAtBounds }
            }
        }
        Item {
            anchors { top: header.bottom; bottom: view.isPickerShown ? picker.top : input.top }
            width: parent.width
            visible: !view.isListShown
            clip: true

            UlmarChatBackdrop { anchors.fill: parent; isDark: colours.isDark }
            UlmarChatWallpaper { anchors.fill: parent; color: colours.pattern }
            Flickable {
                id: messageScroll
                anchors { fill: parent; bottomMargin: view.hasActions ? actions.height : 0 }
                boundsBehavior: Flickable.StopAtBounds

                EndStop { view: messageScroll }
            }
            ChatChip {
                id: older
                objectName: "olderMessages"
                anchors { top: parent.top; topMargin: Theme.step; horizontalCenter: parent.horizontalCenter }
                visible: view.hasOlder && messageScroll.atYBeginning
                enabled: !view.isLoading
                theme: colours
                text: view.isLoading ? "در حال خواندن…" : "پیام‌های قدیمی‌تر"
                onClicked: view.Older()
            }
            Spinner { anchors.centerIn: parent; visible: view.isLoading && view.messageCount === 0 }
            Rectangle { anchors.bottom: parent.bottom; width: parent.width; height: actions.height; visible: view.hasActions; color: colours.surface }
            Row {
                id: actions
                anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }
                visible: view.hasActions
                spacing: Theme.step

                ChatChip { objectName: "editMessage"; visible: view.canEdit; theme: colours; text: "ویرایش"; onClicked: view.EditSelected() }
                ChatChip { objectName: "resendMessage"; visible: view.canResend; theme: colours; text: "ارسال دوباره"; onClicked: view.ResendSelected() }
                ChatChip { objectName: "deleteMessage"; theme: colours; text: "حذف"; onClicked: view.DeleteSelected() }
                ChatChip { objectName: "cancelAction"; theme: colours; text: "انصراف"; onClicked: view.CancelAction() }
            }
        }
        ChatPicker {
            id: picker
            anchors.bottom: input.top
            width: parent.width
            height: 5 * Theme.touch
            visible: view.isPickerShown && !view.isListShown
            theme: colours
            onEmojiChosen: emoji => view.SendEmoji(emoji)
            onStickerChosen: (pack, key) => view.SendSticker(pack, key)
        }
        ChatInput {
            id: input
            anchors.bottom: parent.bottom
            width: parent.width
            visible: !view.isListShown
            theme: colours
            canSend: view.canSend
            isLocked: view.selected === 0 || view.isSaving
            hint: view.failure !== "" ? view.failure
                : view.isEditing ? "ویرایش پیام؛ برای لغو، بستن را بزنید."
                : view.selected > 0 && !view.isWritable ? "برای ارسال پیام، دوستی تأییدشده و نبود بلاک لازم است."
                : ""
            isWrong: view.failure !== ""
            menuKind: UlmarChatIcon.Face
            isMenuOpen: view.isEditing || view.isPickerShown
            onMenuChosen: view.isEditing ? view.CancelAction() : view.TogglePicker()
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
    Item {
        ChatVirtualList {
            id: messageRows
            scroll: messageScroll
            head: view.hasOlder ? older.height + 2 * Theme.step : 0
            rowTemplate: ChatMessageItem {
                theme: colours; markedKey: view.hasActions ? view.tappedKey : ""
                onTapped: key => view.ShowActions(key)
                onMoreAsked: key => view.ReadOn(key)
            }
        }
    }
    Item {
        ChatVirtualList {
            id: conversationRows
            scroll: conversationScroll
            rowTemplate: ChatConversationItem {
                theme: colours
                onChosen: conversation => view.Choose(conversation)
                onProfileChosen: peer => root.profileChosen(peer)
            }
        }
    }
    ChatMessageItem { id: measure; theme: colours; visible: false }
}
