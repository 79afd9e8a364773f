#pragma once

#include <QPointer>

#include <optional>

namespace Dravelin {

/// Where the player stands at one moment: account, room link, phase and seat. A role shown under one snapshot must
/// vanish as soon as a newer one differs.
struct RoomSnapshot {
    QPointer<QObject> network;
    QPointer<QObject> game;
    QPointer<QObject> link;
    qint64 connectionEpoch = 0;
    int accountId = 0;
    int scenario = 0;
    /// The room plays a newer scenario, whose numbers and roles are not the classic ones.
    bool isNewer = false;
    int phase = 0;
    int seat = 0;
    bool isWatching = false;

    /// None without an account or a room link.
    static std::optional<RoomSnapshot> Take();

    bool IsCurrent() const { return Take() == *this; }
    bool operator==(const RoomSnapshot&) const = default;
};

} // namespace Dravelin
