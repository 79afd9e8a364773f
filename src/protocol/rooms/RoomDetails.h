#pragma once

#include "protocol/messages/WireJson.h"
#include "protocol/rooms/GameKinds.h"

namespace Dravelin {

/// The target of a room link. It is stored as JSON with the last game.
struct RoomDetails {
    int id = 0;
    QString name;
    QString CreatorUsername;
    QString CreatorDisplayname;
    GameType gameType = GameType::CustomRoom;
    int SenarioIndex = 0;
    Phase phase = Phase::lobby;
    int MaxUser = 0;
    int CurUser = 0;
    bool IsPublic = true;
    QString IP;
    int Port = 0;
    int UdpSenderPort = 0;
    int UdpReciverPort = 0;
    /// Null when unknown, as for a room that the matchmaker offered.
    QUuid roomIdentity;
    int roomLocationIndex = 0;
    int roomChairIndex = 0;
    int Score = 0;
    int GameCount = 0;
    QString displayName;
    int RaviIndex = 0;
    bool BlueTick = false;

    bool operator==(const RoomDetails&) const = default;

    RECORD(id, name, CreatorUsername, CreatorDisplayname, gameType, SenarioIndex, phase, MaxUser, CurUser, IsPublic, IP,
           Port, UdpSenderPort, UdpReciverPort, roomIdentity, roomLocationIndex, roomChairIndex, Score, GameCount,
           displayName, RaviIndex, BlueTick)
};

} // namespace Dravelin
