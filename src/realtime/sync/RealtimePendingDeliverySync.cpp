#include "realtime/sync/RealtimePendingDeliverySync.h"

namespace Dravelin::Realtime {

Task<int> RealtimePendingDeliverySync::DrainAsync(IRealtimeSyncClient& client, int batchSize,
                                                  std::function<Task<>(QList<DirectMessageReceived>)> persistAndApply,
                                                  Scope scope) {
    int total = 0;
    qint64 lastDelivery = 0;
    while (true) {
        const SyncPendingResult page =
            co_await RetryRateLimitAsync([&] { return client.SyncPendingAsync(batchSize, scope.Token()); }, scope);
        if (page.HasMore && page.Messages.isEmpty())
            throw std::logic_error("Pending sync reported more messages without progress.");
        for (const DirectMessageReceived& message : page.Messages) {
            if (message.DeliveryId <= lastDelivery)
                throw std::logic_error("Pending sync did not advance in DeliveryId order.");
            lastDelivery = message.DeliveryId;
        }
        co_await scope(persistAndApply(page.Messages));
        for (const DirectMessageReceived& message : page.Messages)
            co_await RetryRateLimitAsync(
                [&] { return client.AcknowledgeDeliveryAsync(message.DeliveryId, message.MessageId, scope.Token()); },
                scope);
        total += int(page.Messages.size());
        if (!page.HasMore)
            co_return total;
    }
}

} // namespace Dravelin::Realtime
