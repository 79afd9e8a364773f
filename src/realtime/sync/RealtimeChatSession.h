#pragma once

#include "realtime/client/RealtimeClient.h"
#include "realtime/sync/RealtimeSyncCoordinator.h"

namespace Dravelin::Realtime {

/// All that an application needs to talk over one `RealtimeClient`. It lets each operation end before the next begins,
/// also those for what was pushed.
class RealtimeChatSession : public RealtimeSyncCoordinator {
public:
    RealtimeChatSession(RealtimeClient& client, RealtimeConversationStore& store,
                        IRealtimeLocalStore* localStore = nullptr, RealtimeSyncOptions options = {})
        : RealtimeSyncCoordinator(client, store, localStore, options), m_client(client), m_store(store) {}

    /// Connects, unless there is a link, and catches up.
    Task<RealtimeSyncResult> ConnectAndSyncAsync(QString serverUri, QString authToken, QString username,
                                                 QList<qint64> conversationIds, CancellationToken token);
    /// What is known stays in memory, unless it is to be cleared.
    void Disconnect(bool clearInMemoryStore);

    /// Finds the conversation with that user, or begins one.
    Task<ConversationSummary> OpenDirectConversationAsync(qint64 targetUserId, CancellationToken token);
    Task<RealtimeSendResult> SendOrQueueTextMessageAsync(qint64 conversationId, qint64 recipientUserId, QString text,
                                                         QUuid clientMessageId);

private:
    RealtimeClient& m_client;
    RealtimeConversationStore& m_store;
};

} // namespace Dravelin::Realtime
