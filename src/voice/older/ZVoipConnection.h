#pragma once

#include "voice/older/SpeakerPorts.h"

namespace Dravelin {

/// A member's link to the older voice of one room: speech goes out at once and without a key, and that of each other
/// member comes in at a port of its own. It lives for one seat.
class ZVoipConnection {
public:
    /// The room server has two rows of ports, one port a seat: it receives speech on the first and sends it from the
    /// second. Without a seat there is nothing to say, but all can be heard. Throws std::system_error.
    ZVoipConnection(const QHostAddress& serverAdress, int serverReciverPort, int serverSenderPort, int idInRoom,
                    SpeakerPorts::Deliver deliver);

    /// A member is there, or another than before. Not for the own seat.
    void AddReciver(int idReciver);
    void RemoveReciver(int idReciver) { m_recivers.Close(idReciver); }
    /// For a member who is silent with an open microphone.
    void ReCheckReciver(int idReciver);

    /// The relay has answered none of the registrations.
    bool IsSilent() const;

    void SendVoice(QByteArrayView ZvoipFrameData);

    const int MyIdInRoom;

private:
    const UdpEndpoint m_server;
    SpeakerPorts m_recivers;
};

} // namespace Dravelin
