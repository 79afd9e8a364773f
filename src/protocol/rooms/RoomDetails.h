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

    static void Fields(auto& self, auto&& field) {
        field("id", self.id);
        field("name", self.name);
        field("CreatorUsername", self.CreatorUsername);
        field("CreatorDisplayname", self.CreatorDisplayname);
        field("gameType", self.gameType);
        field("SenarioIndex", self.SenarioIndex);
        field("phase", self.phase);
        field("MaxUser", self.MaxUser);
        field("CurUser", self.CurUser);
        field("IsPublic", self.IsPublic);
        field("IP", self.IP);
        field("Port", self.Port);
        field("UdpSenderPort", self.UdpSenderPort);
        field("UdpReciverPort", self.UdpReciverPort);
        GuidField(field, "roomIdentity", self.roomIdentity);
        field("roomLocationIndex", self.roomLocationIndex);
        field("roomChairIndex", self.roomChairIndex);
        field("Score", self.Score);
        field("GameCount", self.GameCount);
        field("displayName", self.displayName);
        field("RaviIndex", self.RaviIndex);
        field("BlueTick", self.BlueTick);
    }
};

} // namespace Dravelin
