#pragma once

#include <QUuid>

#include <atomic>
#include <optional>

namespace Dravelin::RoomManagementClient {

/// The one-way switch that stops a room link for good. Any thread may use it.
class RoomTerminationGate {
public:
    bool IsTerminal() const { return terminal.load(std::memory_order_acquire) != 0; }

    /// True only for the one call that closes the gate. A termination that names a room (`expected`) counts only when
    /// that is the link's own (`actual`).
    bool TryMark(const std::optional<QUuid>& expected, const QUuid& actual) {
        if (expected && (expected->isNull() || *expected != actual))
            return false;
        qint32 open = 0;
        return terminal.compare_exchange_strong(open, 1, std::memory_order_acq_rel);
    }

private:
    std::atomic<qint32> terminal = 0;
};

} // namespace Dravelin::RoomManagementClient
