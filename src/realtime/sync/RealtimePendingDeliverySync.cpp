#include "realtime/sync/RealtimePendingDeliverySync.h"

namespace Dravelin::Realtime {

Task<bool> RealtimePendingDeliverySync::AcknowledgeAsync(IRealtimeSyncClient& client, DirectMessageReceived message,
                                                         Scope scope) {
    if (message.DeliveryId < 1 || message.MessageId < 1)
        co_return false;
    try {
        co_await RetryRateLimitAsync(
            [&] { return client.AcknowledgeDeliveryAsync(message.DeliveryId, message.MessageId, scope.Token()); },
            scope);
        co_return true;
    } catch (const RealtimeProtocolErrorException&) {
        co_return false;
    }
}

Task<int> RealtimePendingDeliverySync::DrainAsync(IRealtimeSyncClient& client, int batchSize,
                                                  std::function<Task<>(QList<DirectMessageReceived>)> persistAndApply,
                                                  Scope scope) {
    if (batchSize < 1 || batchSize > 500)
        throw std::out_of_range("batchSize");
    int total = 0;
    qint64 lastDelivery = 0;
    /// Deliveries that cannot be acknowledged: they are offered again, and hold up no other. 0 is no delivery.
    QSet<qint64> refused{0};
    while (true) {
        SyncPendingResult page =
            co_await RetryRateLimitAsync([&] { return client.SyncPendingAsync(batchSize, scope.Token()); }, scope);
        if (page.HasMore && page.Messages.isEmpty())
            throw std::logic_error("Pending sync reported more messages without progress.");
        page.Messages.removeIf([&](const auto& message) { return refused.contains(message.DeliveryId); });
        for (const DirectMessageReceived& message : std::as_const(page.Messages)) {
            if (message.DeliveryId <= lastDelivery)
                throw std::logic_error("Pending sync did not advance in DeliveryId order.");
            lastDelivery = message.DeliveryId;
        }
        co_await scope(persistAndApply(page.Messages));
        for (const DirectMessageReceived& message : std::as_const(page.Messages)) {
            if (!co_await AcknowledgeAsync(client, message, scope))
                refused.insert(message.DeliveryId);
        }
        total += int(page.Messages.size());
        // A page of nothing but those hides the rest.
        if (!page.HasMore || page.Messages.isEmpty())
            co_return total;
    }
}

} // namespace Dravelin::Realtime
