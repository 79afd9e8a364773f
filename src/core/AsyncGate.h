#pragma once

#include "core/Task.h"

namespace Dravelin {

/// A lock for tasks of the main thread: so many are inside at a time, and the others wait without blocking.
class AsyncGate {
public:
    explicit AsyncGate(int places = 1) : m_free(places) {}

    /// False when cancelled while waiting. After true the caller is inside until it calls `Leave`.
    Task<bool> Enter(CancellationToken token) {
        try {
            ThrowIfCancelled(token);
            while (m_free == 0)
                co_await WaitOrCancel(m_left, token);
        } catch (const OperationCancelled&) {
            co_return false;
        }
        --m_free;
        co_return true;
    }

    void Leave() {
        ++m_free;
        std::exchange(m_left, {}).TrySet();
    }

private:
    int m_free;
    Completion<> m_left;
};

} // namespace Dravelin
