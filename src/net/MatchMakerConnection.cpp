#include "net/MatchMakerConnection.h"

#include "net/Credentials.h"
#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "net/RoomPlayer.h"

namespace Dravelin {

MatchMakerConnection::MatchMakerConnection(const QString& address, int port, QObject* parent)
    : Link("Matchmaker", address, port, parent) {}

void MatchMakerConnection::Start() {
    m_scenario = NetworkManager::instance->gameMode;
    Open();
}

void MatchMakerConnection::End() {
    m_ping.Stop();
    Close();
}

void MatchMakerConnection::OnMessage(QStringView text) {
    const MatchMessage message = MatchGrammar().Parse(text, Sender::Server);
    switch (message.type) {
        using enum MatchMessageType;
    case Greeting: return SignIn();
    case AuthenticationResult:
        if (message.Integer(0) != 1) {
            TellRefusal();
            return Fail(Notices::LoginRefused);
        }
        Accept();
        return KeepAlive();
    case SeekingRoom: return emit statusChanged("سرور در حال پیدا کردن یک اتاق برای شما...");
    case SeekingPlayer: return emit statusChanged("سرور در حال پیدا کردن یک بازیکن دیگر...");
    case RoomFound: return emit statusChanged("یک اتاق پیدا شد...");
    case JoinToRoom:
        if (const auto offer = RoomServerRecived::From(message))
            return TakeOffer(*offer);
        break;
    default: break;
    }
    LogDropped(MatchGrammar().ForLog(text));
}

void MatchMakerConnection::OnDropped(bool) {
    m_ping.Stop();
    emit statusChanged("ارتباط قطع شد؛ در حال اتصال دوباره...");
}

void MatchMakerConnection::OnUnreachable() {
    Fail(Notices::Unreachable);
}

void MatchMakerConnection::SignIn() {
    if (!isAuthenticated)
        Transmit(
            MatchGrammar().Create(MatchMessageType::Authentication, LoginFields(RoomPlayer::Username()), m_scenario));
}

void MatchMakerConnection::KeepAlive() {
    m_ping.Start(NetworkManager::PingSeconds, [this] {
        Transmit(MatchGrammar().Create(MatchMessageType::Ping));
        KeepAlive();
    });
}

void MatchMakerConnection::TakeOffer(const RoomServerRecived& offer) {
    End();
    const QPointer self(this);
    emit statusChanged("شروع اتصال به اتاق بازی...");
    if (self)
        emit OnServerSayJoinToRoom(offer);
}

void MatchMakerConnection::Fail(const QString& notice) {
    End();
    emit failed(notice);
}

} // namespace Dravelin
