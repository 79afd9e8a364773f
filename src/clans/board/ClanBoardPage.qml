import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// A clan's message board.
Item {
    id: root

    readonly property alias board: conversation

    anchors.fill: parent
    visible: false
    onVisibleChanged: if (visible) input.field.forceActiveFocus()

    UlmarChatTheme { id: colours; rememberSelection: false }
    PanelConversationBinder {
        id: conversation
        conversationListview: rows
        properties: dialog.properties
        measureRow: measure
        txtSendMessage: input.field
    }
    ChatVirtualList {
        id: rows
        scroll: scroll
        head: conversation.hasOlder ? older.height + 2 * Theme.step : 0
        rowTemplate: ClanMessageRow { theme: colours; onTapped: id => conversation.Open(id) }
    }
    TitledPage {
        title: "گفتگوی کلن"
        padding: 0
        onBack: conversation.Close()

        ListFaces {
            anchors { left: parent.left; right: parent.right; top: parent.top; bottom: input.top }
            count: conversation.messageCount
            loading: conversation.loading
            error: conversation.failed ? "پیام‌ها دریافت نشد." : ""
            emptyIcon: "forum"
            emptyText: "اولین پیام را شما بنویسید."
            onRetry: conversation.Retry()

            UlmarChatBackdrop { anchors.fill: parent; isDark: colours.isDark }
            UlmarChatWallpaper { anchors.fill: parent; color: colours.pattern }
            Flickable {
                id: scroll
                anchors.fill: parent
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                onMovementEnded: if (atYBeginning) conversation.LoadMoreMessage()

                EndStop { view: scroll }
            }
            ChatChip {
                id: older
                objectName: "olderMessages"
                anchors { top: parent.top; topMargin: Theme.step; horizontalCenter: parent.horizontalCenter }
                visible: conversation.hasOlder && scroll.atYBeginning
                enabled: !conversation.loading
                theme: colours
                text: conversation.loading ? "در حال خواندن…" : "پیام‌های قدیمی‌تر"
                onClicked: conversation.LoadMoreMessage()
            }
        }
        ChatInput {
            id: input
            anchors.bottom: parent.bottom
            width: parent.width
            hasMenu: false
            theme: colours
            canSend: !conversation.isSending && field.length > 0
            onSent: conversation.SendMessage()
        }
    }
    ClanMessageDialog { id: dialog }
    ClanMessageRow { id: measure; theme: colours; visible: false }
}
