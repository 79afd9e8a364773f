#pragma once

#include "protocol/rooms/RoomDetails.h"

namespace Dravelin {

/// One record of the room list: these 22 fields in this order, joined by bars.
struct RoomDefenation {
    QString name;
    int id = 0;
    bool IsPublic = true;
    int MaxUser = 0;
    int userCount = 0;
    QString Adress;
    int TcpPort = 0;
    QString CreatorUsername;
    int SenarioIndex = 0;
    QString CreatorDisplayname;
    int UdpSenderPort = 0;
    int UdpReciverPort = 0;
    GameType gameType = GameType::CustomRoom;
    Phase phase = Phase::lobby;
    QUuid roomIdentity;
    int RoomLocationIndex = 0;
    int ChairIndex = 0;
    int score = 0;
    int totalGame = 0;
    QString displayName;
    int raviindex = 0;
    bool BlueSign = false;

    bool operator==(const RoomDefenation&) const = default;

    /// None for another count of fields, or a field that is not of its kind.
    static std::optional<RoomDefenation> Parse(QStringView text);
    /// Texts lose the bars they hold.
    QString ToText() const;
    RoomDetails ToDetails() const;
};

} // namespace Dravelin
