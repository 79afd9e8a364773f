#include "net/GameServerLink.h"

#include "net/Credentials.h"
#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "net/profile/ClientProfileBridge.h"
#include "protocol/ClientAccessPolicy.h"
#include "protocol/LoginResult.h"
#include "protocol/rooms/LobbyWire.h"
#include "settings/GameState.h"

#include <QLoggingCategory>

namespace Dravelin {
namespace {
/// Off unless QT_LOGGING_RULES has "Net.raw.debug=true".
Q_LOGGING_CATEGORY(rawLog, "Net.raw", QtInfoMsg)
} // namespace

GameServerLink::GameServerLink(const char* area, NetworkManager& network, QString address, int port, QString username)
    : Link(area, std::move(address), port, &network), m_network(network), m_username(std::move(username)) {}

void GameServerLink::SendAsyncFrame(const QString& message) {
    doneNotice.clear();
    refusalNotice.clear();
    if (isAuthenticated)
        Transmit(message);
}

void GameServerLink::SendOnceAccepted(const QString& message) {
    if (isAuthenticated)
        SendAsyncFrame(message);
    else if (isConnected)
        m_untilAccepted += message;
}

void GameServerLink::Do(QStringView text) {
    qCDebug(rawLog).noquote() << "raw:" + Message::ForLog(text);
    const RoomMessage message = Message::Grammar().Parse(text, Sender::Server);
    if (!HandleShared(message) && !Handle(message))
        LogDropped(Message::ForLog(text));
}

bool GameServerLink::HandleShared(const RoomMessage& message) {
    switch (message.type) {
    case MessageType::ConnectedToServer:
        if (isAuthenticated)
            return false;
        SayHello();
        return true;
    case MessageType::authenticationResualt: ReceiveLoginResult(message.Integer(0), message.Integer(1)); return true;
    case MessageType::ClientProfileState: return ReceiveProfilePacket(message.fields[0]);
    case MessageType::Done: emit m_network.told(doneNotice.isEmpty() ? "انجام شد." : doneNotice); return true;
    case MessageType::AccessBlocked: RejectRequest("شما دسترسی برای انجام این کار را ندارید!"); return true;
    case MessageType::Failed: RejectRequest("خطا در انجام این کار!"); return true;
    default: return false;
    }
}

void GameServerLink::RejectRequest(const QString& usualNotice) {
    OnRequestRejected(refusalNotice.isEmpty() ? usualNotice : refusalNotice);
}

void GameServerLink::ReceiveLoginResult(int result, int accessType) {
    if (result == LoginResult::Revoked)
        GameState::instance->LogoutRevokedIdentity(m_username, m_token);
    if (result != LoginResult::Accepted) {
        TellRefusal();
        // The sign-out has ended this link already.
        if (State() != LinkState::Ended)
            Refuse(Notices::LoginRefused);
    } else if (!isAuthenticated) {
        Accept();
        SendProfilePacket(ClientProfilePacket::Hello);
        for (const QString& message : std::exchange(m_untilAccepted, {}))
            SendAsyncFrame(message);
        OnAccepted(accessType);
    }
}

void GameServerLink::SayHello() {
    QStringList login;
    try {
        login = LoginFields(m_username);
    } catch (const std::invalid_argument&) {
        return Refuse(ClientAccessPolicy::PersianMessage("ClientVersionInvalid"));
    }
    m_token = login[1];
    Transmit(Message::CreateMessageVoiceTransportCapabilities());
    Transmit(Message::CreateMessageRoomManagementCapabilities());
    if (m_network.neighbours.scenarios->CanAdvertiseInteractions())
        Transmit(Message::CreateMessageInteractionCapabilities({}, UsesZiveProtocol()));
    Transmit(Message::Create(MessageType::authentication, login));
}

void GameServerLink::Refuse(const QString& notice) {
    Close();
    OnRefused(notice);
}

void GameServerLink::OnUnreachable() {
    OnRefused(Notices::Unreachable);
}

void GameServerLink::RefreshClientProfile() {
    if (ClientProfiles.Supported)
        SendProfilePacket(ClientProfilePacket::Refresh);
}

void GameServerLink::SendProfilePacket(QStringView kind) {
    ClientProfilePacket packet = ClientProfilePacket::Of(kind);
    packet.ClanChanged = m_toldClanChange = ClientProfileBridge::IsClanChangePending();
    SendAsyncFrame(Message::Create(MessageType::ClientProfileState, LobbyWire::Encode(packet)));
}

bool GameServerLink::ReceiveProfilePacket(QStringView encoded) {
    ClientProfilePacket packet;
    try {
        packet = LobbyWire::Decode<ClientProfilePacket>(encoded);
    } catch (const JsonError&) {
        return false;
    }
    if (packet.Protocol != ClientProfilePacket::KnownProtocol || packet.Kind != ClientProfilePacket::State)
        return false;
    if (std::exchange(m_toldClanChange, false))
        ClientProfileBridge::ClearPendingClanChange();
    if (ClientProfiles.Apply(packet))
        OnProfilesChanged();
    return true;
}

} // namespace Dravelin
