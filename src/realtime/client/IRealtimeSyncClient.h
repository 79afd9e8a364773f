#pragma once

#include "core/Task.h"
#include "realtime/protocol/Contracts.h"

#include <QUuid>

namespace Dravelin::Realtime {

/// What catching up and sending need of the service. Each operation gives its answer, or throws the errors of
/// RealtimeErrors.h or OperationCancelled.
class IRealtimeSyncClient {
public:
    virtual ~IRealtimeSyncClient() = default;

    virtual bool IsReady() const = 0;
    virtual qint64 AuthenticatedUserId() const = 0;

    /// The page after the conversation that the two name, or the first.
    virtual Task<ConversationListResult> GetConversationsAsync(std::optional<qint64> beforeActivityUnixMs,
                                                               std::optional<qint64> beforeConversationId, int limit,
                                                               CancellationToken token) = 0;
    virtual Task<SyncPendingResult> SyncPendingAsync(int limit, CancellationToken token) = 0;
    virtual Task<DeliveryAckResult> AcknowledgeDeliveryAsync(qint64 deliveryId, qint64 messageId,
                                                             CancellationToken token) = 0;
    virtual Task<DirectSendAccepted> SendDirectMessageAsync(qint64 conversationId, QUuid clientMessageId,
                                                            MessageContentType contentType, QByteArray payload,
                                                            CancellationToken token) = 0;
    virtual Task<ConversationChangesResult> GetConversationChangesAsync(qint64 conversationId, qint64 afterChangeId,
                                                                        int limit, CancellationToken token) = 0;
    virtual Task<ConversationStateChangesResult> GetConversationStateChangesAsync(qint64 afterStateChangeId, int limit,
                                                                                  CancellationToken token) = 0;
    virtual Task<ConversationArchiveResult> ArchiveConversationAsync(qint64 conversationId,
                                                                     CancellationToken token) = 0;
    /// The newest messages before `beforeSequence`, or of all.
    virtual Task<ConversationHistoryResult> GetConversationHistoryAsync(qint64 conversationId,
                                                                        std::optional<qint64> beforeSequence, int limit,
                                                                        CancellationToken token) = 0;
};

} // namespace Dravelin::Realtime
