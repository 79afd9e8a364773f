#include "voice/older/ZVoipConnection.h"

#include "core/Log.h"
#include "voice/wire/ZVoipFrame.h"

namespace Dravelin {
namespace {

using namespace std::chrono_literals;

constexpr int LastSpeakingSeat = 99;
constexpr auto RegistrationInterval = 1s;
constexpr int Registrations = 10;

/// Port 0 where there is none.
UdpEndpoint ServerFor(int seat, const QHostAddress& address, int firstPort) {
    const int port = firstPort + seat;
    const bool canSpeak = seat >= 0 && seat <= LastSpeakingSeat && firstPort > 0 && port <= 65'535;
    return {address, quint16(canSpeak ? port : 0)};
}

} // namespace

ZVoipConnection::ZVoipConnection(const QHostAddress& serverAdress, int serverReciverPort, int serverSenderPort,
                                 int idInRoom, SpeakerPorts::Deliver deliver)
    : MyIdInRoom(idInRoom), m_server(ServerFor(idInRoom, serverAdress, serverReciverPort)),
      m_recivers(serverAdress, serverSenderPort,
                 {ZVoipFrame::Registration(idInRoom), RegistrationInterval, Registrations}, std::move(deliver)) {}

void ZVoipConnection::AddReciver(int idReciver) {
    if (idReciver != MyIdInRoom)
        m_recivers.Open(idReciver);
}

void ZVoipConnection::ReCheckReciver(int idReciver) {
    const bool isThere = m_recivers.IsOpen(idReciver) && m_recivers.Open(idReciver);
    Log::Info("Voice", QString("RechekVoip %1 %2").arg(idReciver).arg(isThere ? "started" : "Failed!!!"));
}

bool ZVoipConnection::IsSilent() const {
    return m_recivers.IsSilent(RegistrationInterval * Registrations);
}

void ZVoipConnection::SendVoice(QByteArrayView ZvoipFrameData) {
    if (m_server.port != 0)
        m_recivers.Send(ZvoipFrameData, m_server);
}

} // namespace Dravelin
