#pragma once

#include "core/Scope.h"
#include "realtime/client/IRealtimeSyncClient.h"
#include "realtime/client/RealtimeErrors.h"

namespace Dravelin::Realtime::RealtimePendingDeliverySync {

/// Repeats a request, a second later each time, for as long as the service says that it is asked too fast. The request
/// has the scope's token.
template <class Operation>
std::invoke_result_t<Operation> RetryRateLimitAsync(Operation operation, Scope scope) {
    constexpr double pause = 1;
    while (true) {
        scope.ThrowIfOver();
        try {
            if constexpr (std::is_same_v<std::invoke_result_t<Operation>, Task<>>) {
                co_return co_await operation();
            } else {
                auto answer = co_await operation();
                scope.ThrowIfOver();
                co_return answer;
            }
        } catch (const RealtimeProtocolErrorException& refusal) {
            if (refusal.Error.Code != ErrorCodes::RateLimited || !refusal.Error.Retryable)
                throw;
        }
        co_await Delay(pause, scope.Token());
    }
}

/// Tells the service that a message is kept. False when the message has no id to name, or the service refuses to hear
/// so: then it may be offered again.
Task<bool> AcknowledgeAsync(IRealtimeSyncClient& client, DirectMessageReceived message, Scope scope);

/// Fetches all messages that wait for the user, and acknowledges each page once `persistAndApply` is done with it.
/// Answers how many there were. Throws when the service repeats itself.
Task<int> DrainAsync(IRealtimeSyncClient& client, int batchSize,
                     std::function<Task<>(QList<DirectMessageReceived>)> persistAndApply, Scope scope);

} // namespace Dravelin::Realtime::RealtimePendingDeliverySync
