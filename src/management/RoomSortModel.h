#pragma once

#include "protocol/management/RoomManagement.h"
#include "protocol/rooms/RoomDefenation.h"
#include "scenarios/settings/RoomLocalPreferences.h"

#include <QHash>

namespace Dravelin::RoomManagementClient {

/// The server's word on each room, by its identity.
using RoomDirectory = QHash<QUuid, RoomManagement::RoomDirectoryMetadata>;

/// The order that a player has chosen for the room list.
struct RoomSortModel {
    RoomSortMode mode = RoomSortMode::OwnAndClan;
    QString account;
    int clanId = 0;
    /// The ids of reserved names, the last visited first.
    QList<int> recent;
    /// The same seed gives the same order.
    quint32 randomSeed = 0;

    /// The places in `rooms`. Verified rooms stand first in every order.
    QList<int> Sort(const QList<RoomDefenation>& rooms, const RoomDirectory& directory) const;

    /// A room's place in the random order.
    static quint32 Rank(const QUuid& room, quint32 seed);
};

} // namespace Dravelin::RoomManagementClient
