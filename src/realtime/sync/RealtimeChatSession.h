#pragma once

#include "realtime/client/RealtimeClient.h"
#include "realtime/sync/RealtimeSyncCoordinator.h"

namespace Dravelin::Realtime {

/// All that an application needs to talk over one `RealtimeClient`. It lets each operation end before the next begins,
/// also those for what was pushed.
class RealtimeChatSession : public RealtimeSyncCoordinator {
public:
    RealtimeChatSession(RealtimeClient& client, RealtimeConversationStore& store,
                        SqliteRealtimeLocalStore* localStore = nullptr, RealtimeSyncOptions options = {})
        : RealtimeSyncCoordinator(client, store, localStore, options), m_client(client) {}

    /// Finds the conversation with that user, or begins one.
    Task<ConversationSummary> OpenDirectConversationAsync(qint64 targetUserId, CancellationToken token);

private:
    RealtimeClient& m_client;
};

} // namespace Dravelin::Realtime
