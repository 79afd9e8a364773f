#pragma once

#include "protocol/messages/Dialect.h"

namespace Dravelin {

/// The room that the matchmaker offers, with its voice settings.
struct RoomServerRecived {
    int ID = 0;
    QString name;
    QString IP;
    int Port = 0;
    QString Password;
    int UdpReciverPort = 0;
    int UdpSenderPort = 0;
    int VoipBitrate = 0;
    int VoipFrameCount = 0;
    bool VoipGainProcess = false;
    bool VoipAutoGain = false;
    float VoipBuferprecent = 0;
    int VoipBuferLength = 0;

    bool operator==(const RoomServerRecived&) const = default;

    /// None when the buffer percent is no number.
    static std::optional<RoomServerRecived> From(const MatchMessage& offer);
    QString ToMessage() const;
};

} // namespace Dravelin
