#pragma once

#include "clans/board/ClientService.h"
#include "clans/board/PropertiesClanMessage.h"
#include "core/Scope.h"
#include "services/lists/RemotePage.h"
#include "ui/lists/ChatVirtualList.h"

namespace Dravelin::Clans {

/// A clan's message board. It reads older messages page by page, and hears of new ones over a link of its own for as
/// long as it is shown.
class PanelConversationBinder : public RemotePage {
    Q_OBJECT
    REFERENCE_AS(Dravelin::ChatVirtualList, conversationListview, ConversationListview)
    REFERENCE(Dravelin::Clans::PropertiesClanMessage, properties)
    /// A row that is never seen, by which the heights are known.
    ELEMENT(measureRow)
    /// Its "text" is what the player writes.
    ELEMENT(txtSendMessage)
    SHOWN_VALUE(int, messageCount, 0)
    SHOWN_VALUE(bool, hasOlder, false)
    SHOWN_VALUE(bool, isSending, false)

public:
    static constexpr int LongestMessage = 1000;

    /// Opens the board of the clan whose page is shown, for those who may read it.
    Q_INVOKABLE void ShowChatRooms();
    /// Reads the newest messages again after a failure.
    Q_INVOKABLE void Retry();
    Q_INVOKABLE void LoadMoreMessage();
    Q_INVOKABLE void SendMessage();
    /// What can be done with the message.
    Q_INVOKABLE void Open(int messageId);
    Q_INVOKABLE void Close() { hide(element()); }

    /// All messages anew, the newest first.
    void drawConversation(const QList<ClanMessage>& newest);
    /// Older ones; false when none of them was unknown.
    bool loadNextPaging(const QList<ClanMessage>& older);
    void RefreshListView(const ClanMessage& message, bool isNew);
    void RemoveItem(int messageId);

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnHidden() override;

private:
    struct Row {
        ClanMessage message;
        QString key;
        /// 0 until it has been measured.
        float height = 0;

        int Id() const { return message.Id; }
    };
    using Page = std::optional<QList<ClanMessage>>;

    /// After a longer break the list begins anew with the newest.
    static constexpr int MostMissed = 500;

    void ConnectToRealTimeChat();
    /// Fetches what the link has not told of, however often it takes.
    void CatchUp();
    /// Goes on with the messages before this one, or with the newest, until one is not newer than `m_missedAfter`.
    void CatchUpBefore(int messageId, QList<ClanMessage> missed, Scope reading);
    bool IsReadingOlder() const { return ConversationListview && !ConversationListview->AtBottom(); }

    int IndexOf(int messageId) const;
    /// Puts the message where it belongs, in place of an older form of it, unless it has been deleted.
    void Put(const ClanMessage& message);
    void MeasureAgain(int index);
    void BindRow(QQuickItem* row, int index) const;
    void Draw(bool toEnd);

    int m_clan = 0;
    /// By their ids, and so the oldest first.
    QList<Row> m_rows;
    /// An answer that was on its way may still have them.
    QSet<int> m_deleted;
    qreal m_width = 0;
    std::unique_ptr<ClientService> m_link;
    LoadScope m_catchUp{this};
    /// While it is being caught up with: the newest message before what may be missing.
    std::optional<int> m_missedAfter;
    Timer m_again;
};

} // namespace Dravelin::Clans
