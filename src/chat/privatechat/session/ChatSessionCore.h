#pragma once

#include "chat/privatechat/session/ChatLocalStore.h"
#include "chat/privatechat/session/ChatPolicyClient.h"
#include "chat/privatechat/session/ChatSnapshot.h"
#include "realtime/sync/RealtimeChatSession.h"

namespace Dravelin::PrivateChat {

/// The private chat of one signed-in user. Whatever changes it, asked for or pushed, does so in turn, and is followed
/// by a new snapshot. Without a link stored conversations open all the same, and messages wait. The operations throw
/// what went wrong; `PrivateChatDriver::ErrorText` words it. Main thread only.
class ChatSessionCore : public QObject, public ScopeOwner {
    Q_OBJECT

public:
    ChatSessionCore(qint64 userId, const Realtime::RealtimeClientOptions& options, const QString& databasePath);

    const qint64 UserId;
    const Realtime::RealtimeClient& Client() const { return m_client; }
    const ChatSnapshot& Snapshot() const { return m_snapshot; }
    /// The account's session has ended, or the service takes the user for somebody else.
    bool IsStopped() const { return m_stop.IsCancelled(); }
    void Cancel();
    /// How far the user has read that conversation.
    qint64 ReadThrough(qint64 conversationId);

    /// Reads what is stored. Before anything else.
    Task<> InitializeAsync();
    Task<> ConnectAsync(QString endpoint, QString username, QString token);
    /// Ends the pause before the next attempt to get a lost link back: `ConnectAsync` is free to try now.
    void StopWaitingForLink();
    /// Does nothing without a link, as do `FlushAsync` and `MarkReadAsync`.
    Task<> SynchronizeAsync();
    Task<> FlushAsync();
    /// Retryable messages wait in some conversation.
    bool HasWaiting() const { return m_hasWaiting; }

    /// Opens the conversation with that user, which may begin it. Until then none is open.
    Task<> OpenPeerAsync(qint64 peerId);
    /// An archived conversation stays open for writing when `composeArchived`.
    Task<> OpenConversationAsync(qint64 conversationId, bool composeArchived = false);
    /// The user has gone on to a conversation that the snapshot does not show yet.
    bool IsOpening() const { return m_selected > 0 && m_selected != m_snapshot.SelectedId; }
    void CloseSelection();
    Task<> OlderAsync();
    /// Whether the player needs all that is loaded, as when reading further up. Otherwise the oldest messages go in
    /// time, and can be loaded again.
    void SetKeepsAll(bool keepsAll) { m_keepsAll = keepsAll; }

    /// Shows the message as waiting at once. The task ends when the message was accepted or is left waiting, and throws
    /// when it has failed for good. What cannot be sent at all is refused before there is a task.
    Task<> SendAsync(qint64 conversationId, QString text, QUuid messageId);
    Task<> EditAsync(qint64 conversationId, qint64 messageId, int version, QString text);
    Task<> DeleteAsync(qint64 conversationId, qint64 messageId, int version);
    /// Sends a message that shows as failed again, as the same one.
    Task<> ResendAsync(QUuid messageId);
    /// Takes back a message that shows as waiting or failed, and deletes it if it has gone out by now.
    Task<> DiscardAsync(qint64 conversationId, QUuid messageId);
    Task<> MarkReadAsync(qint64 conversationId, qint64 sequence);
    /// Takes it off the user's list.
    Task<> ArchiveAsync(qint64 conversationId);

signals:
    void changed();
    /// The list is up to date, and the chat can be used while the rest of a catch-up goes on.
    void listed();
    void newIncoming();
    /// A message could neither be sent nor stored: its text is the writer's again.
    void returned(qint64 conversationId, const QString& text, const QUuid& messageId);
    /// The link came back, or a message is missing.
    void syncNeeded();
    /// Something has failed that nobody waited for.
    void failed(std::exception_ptr error);

private:
    using Body = std::function<Task<>(Scope)>;
    /// How far the service's list was read.
    struct ListWalk {
        /// What was listed before. Of that goes what the service no longer lists.
        QMap<qint64, Realtime::ConversationSummary> known;
        QSet<qint64> seen;
        std::optional<qint64> beforeActivity;
        std::optional<qint64> beforeConversation;
    };

    Task<> Run(Body body);
    /// Again for as long as the service says that it is asked too fast. Others have their turn in between.
    Task<> RunPatiently(Body body);
    /// Runs, in its turn, what follows from a message that was pushed. All that wait for theirs share one.
    void QueueEvent(Body body);
    Task<> EventsAsync(QList<Body> events, Scope scope);
    void ListenToClient();
    void CheckIdentity();
    /// Logs why there is no link.
    void TellProblem(const std::exception_ptr& error);
    /// It is the open conversation, and a message is missing among those shown.
    bool IsIncomplete(qint64 conversationId);

    void Publish();
    /// A message that waits, as the snapshot shows it.
    ChatMessageView Waiting(const Realtime::LocalPendingOutgoingMessage& message) const;
    bool CanRead(qint64 conversationId);
    bool CanSend(qint64 conversationId);
    void Select(qint64 conversationId, bool composeArchived);
    /// Lets go of the other conversations' messages, and of the oldest of the open one when nobody needs them.
    void TrimInactiveMessages();

    void Remember(Realtime::ConversationSummary summary);
    void UpdateActivity(const Realtime::DirectMessageReceived& message);
    std::optional<Realtime::ConversationSummary> CurrentSummary(qint64 conversationId);
    Task<> SaveStateAsync(qint64 conversationId, Scope scope);
    Task<> ShowStoredAsync(qint64 conversationId, int version, Scope scope);
    /// The newest page, or that before a message. It takes the place of what is loaded when `replaces`, or when a gap
    /// would lie between.
    Task<> LoadHistoryAsync(qint64 conversationId, std::optional<qint64> before, bool replaces, Scope scope);
    /// What waited for the user. One that breaks the rules is left out, and holds up no other.
    Task<> KeepAsync(QList<Realtime::DirectMessageReceived> messages, Scope scope);
    Task<> ListAllAsync(Scope scope);
    /// Goes on with a walk that may have been held up.
    Task<> ListAsync(ListWalk& walk, Scope scope);
    void Take(const Realtime::RealtimeSyncResult& result);
    /// Closes the open conversation when it is no longer the user's to read.
    void SettleSelection();
    /// Fetches what the open conversation lacks.
    Task<> RefreshOpenAsync(Scope scope);
    /// Sends what waits in that conversation, or in all. Gives what has failed.
    Task<QList<Realtime::OfflineOutgoingFailure>> FlushInTurnAsync(std::optional<qint64> conversationId, Scope scope);
    /// Sends what waits in the message's conversation, or in all. Throws if that message has failed for good.
    Task<> FlushMessageAsync(QString clientMessageId, std::optional<qint64> conversationId, Scope scope);
    Task<> DeliverAsync(Realtime::LocalPendingOutgoingMessage message);
    Task<> RunChange(Body change);
    Task<> DeleteInTurnAsync(qint64 conversationId, qint64 messageId, int version, Scope scope);

    bool IsAcceptable(const Realtime::DirectMessageReceived& message) const;
    Task<> IncomingAsync(Realtime::DirectMessageReceived message, Scope scope);
    /// Acknowledges a message that is on disk. Nothing waits for the answer.
    Task<> AcknowledgeAsync(Realtime::DirectMessageReceived message);
    Task<> ReadReceiptAsync(Realtime::ReadReceiptReceived receipt, Scope scope);
    Task<> ArchivedAsync(Realtime::ConversationArchivedReceived archive, Scope scope);
    /// Has a new gap in the open conversation closed by a catch-up.
    void CloseGap();
    /// Throws unless it is the user's own, and may still be changed.
    Realtime::RealtimeCachedMessage OwnMessage(qint64 conversationId, qint64 messageId);
    int LongestPayload() const;

    Realtime::RealtimeConversationStore m_store;
    ChatLocalStore m_local;
    ChatPolicyClient m_client;
    Realtime::RealtimeChatSession m_session{m_client, m_store, &m_local};
    QString m_address;
    ServerProblems m_problems;
    CancellationSource m_stop;
    /// Done when whoever is last in the queue is.
    Completion<> m_turn;
    /// Those that have not begun.
    QList<Body> m_events;

    QMap<qint64, Realtime::ConversationSummary> m_summaries;
    QHash<qint64, qint64> m_peerReads;
    QSet<qint64> m_delivered;
    /// The outbox of the open conversation.
    QList<Realtime::LocalPendingOutgoingMessage> m_pending;
    /// Messages on their way into the outbox.
    QList<Realtime::LocalPendingOutgoingMessage> m_leaving;
    bool m_hasWaiting = false;
    qint64 m_selected = 0;
    int m_selectionVersion = 0;
    qint64 m_archivedDraft = 0;
    bool m_hasOlder = false;
    bool m_keepsAll = false;
    /// A catch-up is due or under way, and closes any gap.
    bool m_isCatchingUp = false;
    bool m_isListComplete = false;
    ChatSnapshot m_snapshot;
};

} // namespace Dravelin::PrivateChat
