#include "net/ServerConnection.h"

#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "services/legacy/MorvaneService.h"
#include "settings/AccountMark.h"

namespace Dravelin {
namespace {

QString CreateRefusal(const QString& result) {
    static const QHash<QString, QString> refusals{
        {"-1", "نام انتخابی برای اتاق تکراری است!"},
        {"-2", "خطا در مراحل ساخت اتاق!"},
        {"-3", "در حال حاضر باتوجه ازدحام اتاق ساخته نشد! مجددا تلاش نمایید!"},
        {"-4", "اتاق مورد نظر مورد تایید قرار نگرفته است!"},
    };
    return refusals.value(result, "خطا در ارتباط شما، مجددا تلاش نمایید!");
}

} // namespace

ServerConnection::ServerConnection(NetworkManager& network, const QString& address, int port, const QString& username)
    : GameServerLink("Lobby", network, address, port, username) {}

void ServerConnection::End() {
    GiveUpOrder();
    SendAsyncFrame(Message::Create(MessageType::userDisconectFromServer, m_username));
    Close();
}

void ServerConnection::OnConnected() {
    GameServerLink::OnConnected();
    ClientProfiles = {};
    hasListedRooms = false;
    m_network.neighbours.voice->BaseConnected(*this);
    m_network.neighbours.scenarios->BeginBaseConnection(*this);
    m_network.neighbours.management->BeginBase(*this);
}

void ServerConnection::OnAccepted(int accessType) {
    m_network.AccType = accessType;
    SendAsyncFrame(Message::Create(MessageType::GetRoomList));
    m_network.neighbours.voice->BaseAuthenticated(*this);
    emit m_network.lobbyEvents->stateChanged();
}

void ServerConnection::OnRefused(const QString& notice) {
    OnDropped(true);
    emit m_network.told(notice);
}

void ServerConnection::OnRequestRejected(const QString& notice) {
    EndOwnWait();
    emit m_network.told(notice);
}

void ServerConnection::OnDropped(bool) {
    if (m_order && m_order->turn)
        emit m_network.told(Notices::NoAnswer);
    EndOwnWait();
    emit m_network.lobbyEvents->stateChanged();
}

void ServerConnection::EndOwnWait() {
    if (!m_network.roomConnection)
        m_network.EndWait();
}

bool ServerConnection::Handle(const RoomMessage& message) {
    const Neighbours& neighbours = m_network.neighbours;
    switch (message.type) {
        using enum MessageType;
    case RoomList: ReceiveRooms(message.fields); break;
    case CreateRoomResault: ReceiveCreateResult(message.Text(0), message.Integer(1)); break;
    case SearchUser: emit m_network.lobbyEvents->userSearchAnswered(message.Text(0), message.Text(1)); break;
    case VoiceTransportCapabilities: neighbours.voice->BaseCapabilities(*this, message.Text(0)); break;
    case InteractionCapabilitiesResult: neighbours.scenarios->ReceiveBaseCapabilities(*this, message.Text(0)); break;
    case RoomManagementState: neighbours.management->ReceiveBase(*this, message.Text(0)); break;
    case PublicLobbyReply: neighbours.competitions->Receive(*this, message.Text(0)); break;
    default: return false;
    }
    return true;
}

void ServerConnection::ReceiveRooms(const Fields& records) {
    m_network.rooms.clear();
    for (const QStringView record : records) {
        if (std::optional<RoomDefenation> room = RoomDefenation::Parse(record))
            m_network.rooms.append(std::move(*room));
        else
            LogDropped("a record of the room list");
    }
    const bool isFirst = !std::exchange(hasListedRooms, true);
    emit m_network.lobbyEvents->roomsChanged();
    FindGivenUpRoom();
    // What an earlier connection has asked for would stand by now.
    if (isFirst && m_order && !m_order->turn)
        m_order.reset();
}

void ServerConnection::OrderRoom(const QString& message, GemTurn turn) {
    m_order = {std::move(turn), m_network.OwnRooms()};
    SendAsyncFrame(message);
}

void ServerConnection::GiveUpOrder() {
    if (!m_order || !std::exchange(m_order->turn, nullptr))
        return;
    emit m_network.lobbyEvents->roomRefused();
    MorvaneService::instance->RefreshBalance();
    FindGivenUpRoom();
}

void ServerConnection::FindGivenUpRoom() {
    if (!m_order || m_order->turn || m_order->known.contains(m_network.OwnRooms()))
        return;
    m_order.reset();
    MorvaneService::instance->RefreshBalance();
    TellRoomMade();
}

void ServerConnection::ReceiveCreateResult(const QString& result, int gemsCharged) {
    const std::optional<RoomOrder> order = std::exchange(m_order, std::nullopt);
    EndOwnWait();
    if (result != "1") {
        emit m_network.lobbyEvents->roomRefused();
        return emit m_network.told(CreateRefusal(result), 2);
    }

    if (order && order->turn)
        AccountMark().Change(
            [gemsCharged](LoginData& account) { account.Gem -= std::clamp(gemsCharged, 0, std::max(account.Gem, 0)); });
    else
        // It came late or twice, and the price may be taken already.
        MorvaneService::instance->RefreshBalance();
    if (order)
        TellRoomMade();
}

void ServerConnection::TellRoomMade() {
    emit m_network.told("اتاق با موفقیت ساخته شد.", 2);
    emit m_network.lobbyEvents->roomCreated();
}

} // namespace Dravelin
