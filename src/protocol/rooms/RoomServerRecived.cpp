#include "protocol/rooms/RoomServerRecived.h"

#include "protocol/messages/Message.h"

#include <cmath>

namespace Dravelin {

std::optional<RoomServerRecived> RoomServerRecived::From(const MatchMessage& offer) {
    bool isNumber = false;
    const float percent = offer.Text(11).toFloat(&isNumber);
    if (!isNumber || !std::isfinite(percent))
        return std::nullopt;
    return RoomServerRecived{offer.Integer(0), offer.Text(1),    offer.Text(2),    offer.Integer(3), offer.Text(4),
                             offer.Integer(5), offer.Integer(6), offer.Integer(7), offer.Integer(8), offer.Flag(9),
                             offer.Flag(10),   percent,          offer.Integer(12)};
}

QString RoomServerRecived::ToMessage() const {
    return MatchGrammar().Create(MatchMessageType::JoinToRoom, ID, name, IP, Port, Password, UdpReciverPort,
                                 UdpSenderPort, VoipBitrate, VoipFrameCount, VoipGainProcess, VoipAutoGain,
                                 QString::number(VoipBuferprecent), VoipBuferLength);
}

} // namespace Dravelin
