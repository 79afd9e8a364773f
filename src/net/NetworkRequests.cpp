// The operations of NetworkManager that check a wish of the player and send it on one of the links.

#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "net/RoomPlayer.h"
#include "net/chat/ProfanityFilter.h"
#include "protocol/interaction/InteractionProjection.h"

namespace Dravelin {
namespace {

constexpr char16_t ArabicYeh = u'\u064A';
constexpr char16_t PersianYeh = u'\u06CC';

bool IsUp(const GameServerLink* link) {
    return link && link->isAuthenticated;
}

} // namespace

bool NetworkManager::Send(GameServerLink* link, const QString& message) {
    if (IsUp(link))
        link->SendAsyncFrame(message);
    else
        emit told(Notices::ConnectionError);
    return IsUp(link);
}

void NetworkManager::SendWithReceipt(GameServerLink* link, const QString& message) {
    emit told(IsUp(link) ? "ارسال شد!" : "متصل نیستید!");
    if (link)
        link->SendAsyncFrame(message);
}

void NetworkManager::RefreshRooms() {
    if (serverConnection)
        serverConnection->SendAsyncFrame(Message::Create(MessageType::GetRoomList));
}

void NetworkManager::SearchUser(const QString& username, const QString& displayName) {
    SendWithReceipt(serverConnection, Message::Create(MessageType::SearchUser, username, displayName));
}

void NetworkManager::ShowPeersConnected() {
    SendWithReceipt(roomConnection, Message::Create(MessageType::PeersConnected));
}

bool NetworkManager::SendToRoom(const QString& message, const QString& doneNotice, const QString& refusalNotice) {
    if (!Send(roomConnection, message))
        return false;
    roomConnection->doneNotice = doneNotice;
    roomConnection->refusalNotice = refusalNotice;
    return true;
}

bool NetworkManager::SendGameCommand(const QString& command) {
    if (IsRoomLinkUp())
        roomConnection->SendAsyncFrameGameMessage(command);
    else
        emit told(Notices::ConnectionError);
    return IsRoomLinkUp();
}

QString NetworkManager::ChatLock() const {
    if (isJoined())
        return LockChat ? "گفتگوی اتاق قفل است." : "";
    return LockViewerChat ? "گفتگو برای تماشاگران قفل است." : "";
}

bool NetworkManager::SendTextMessage(const QString& line) {
    const QString text = Message::WithoutSeparators(line).replace(ArabicYeh, PersianYeh).trimmed();
    if (text.isEmpty() || !roomConnection)
        return false;
    const int id = isJoined() ? MyIdInRoom() : roomConnection->MyViewerId;
    if (id == Seats::None)
        emit told("برای گفتگو ابتدا بنشینید یا تماشاگر شوید.");
    else if (chatBlocked.contains(id))
        emit told("ارسال پیام برای شما بسته شده است.");
    else if (ProfanityFilter::instance && ProfanityFilter::instance->ContainsProfanity(text.toLower()))
        emit told("توهین و عبارت نامناسبت شناسایی شد. گزارش پیام شما ارسال شد!");
    else
        return SendToRoom(Message::CreateMessageTextMessage(id, text), {}, ChatLock());
    return false;
}

void NetworkManager::SendMicState(bool isOpen) {
    if (!isJoined())
        return;
    if (isOpen)
        roomConnection->SendMicOpen();
    else
        roomConnection->SendMicClose();
}

void NetworkManager::DoChangeSenario(int id) {
    if (phase != Phase::lobby)
        return;
    if (IsRoomLinkUp() && !MayChangeScenario())
        return emit told("شما دسترسی لارم را ندارید");
    SendToRoom(Message::Create(MessageType::ChangeSenario, id));
}

bool NetworkManager::MayChangeScenario() const {
    if (const std::optional<bool> ruling = neighbours.management->CanSwitch())
        return *ruling;
    return RoomPlayer::IsStaff() || Seats::IsModerator(MyIdInRoom()) || RoomPlayer::IsCreator();
}

void NetworkManager::SetPaused(bool isPaused) {
    if (neighbours.scenarios->NewProtocolRoom())
        neighbours.scenarios->SubmitControl(NewScenariosClient::ControlCommand::Pause, std::nullopt,
                                            isPaused ? "yes" : "no");
    else
        SendGameCommand(isPaused ? MessageGame::CreateMessagePauseGame() : MessageGame::CreateMessageResumeGame());
}

} // namespace Dravelin
