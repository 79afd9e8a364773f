#pragma once

#include "core/Task.h"

namespace Dravelin {

/// A lock for tasks of the main thread: one is inside at a time, and the others wait without blocking.
class AsyncGate {
public:
    /// False when cancelled while waiting. After true the caller is inside until it calls `Leave`.
    Task<bool> Enter(CancellationToken token) {
        try {
            ThrowIfCancelled(token);
            while (m_left)
                co_await WaitOrCancel(*m_left, token);
        } catch (const OperationCancelled&) {
            co_return false;
        }
        m_left.emplace();
        co_return true;
    }

    void Leave() { std::exchange(m_left, std::nullopt)->TrySet(); }

private:
    std::optional<Completion<>> m_left;
};

} // namespace Dravelin
