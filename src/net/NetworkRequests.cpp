// The operations of NetworkManager that check a wish of the player and send it on one of the links.

#include "net/Credentials.h"
#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "net/chat/ProfanityFilter.h"
#include "protocol/AccessType.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "ui/Toast.h"
#include "ui/dialogs/ConfirmManager.h"

namespace Dravelin {
namespace {

constexpr char16_t ArabicYeh = u'\u064A';
constexpr char16_t PersianYeh = u'\u06CC';

bool IsUp(const GameServerLink* link) {
    return link && link->isAuthenticated;
}

void SendWithReceipt(GameServerLink* link, const QString& message) {
    Toast::Show(IsUp(link) ? "ارسال شد!" : "متصل نیستید!");
    if (link)
        link->SendAsyncFrame(message);
}

/// The answer counts only for the link that the question was about.
void SendAfterConfirmation(QPointer<GameServerLink> link, const QString& message) {
    if (!UIManager::instance || !UIManager::instance->confirmManager)
        return;
    UIManager::instance->confirmManager->ShowConfirm([link, message] {
        if (IsUp(link))
            link->SendAsyncFrame(message);
        else
            Toast::Show(Notices::ConnectionError);
    });
}

} // namespace

void NetworkManager::RefreshRooms() {
    if (serverConnection)
        serverConnection->SendAsyncFrame(Message::Create(MessageType::GetRoomList));
}

void NetworkManager::SendCreateRoom(const QString& message) {
    // The loader keeps the player from asking again while another call moves gems.
    WithGemTurn(
        [self = QPointer(this), link = QPointer(serverConnection), message, loader = LoaderHold()](GemTurn turn) {
            if (!self)
                return;
            if (!IsUp(link))
                return Toast::Show(Notices::NotConnected, 2);
            self->BeginWait();
            link->OrderRoom(message, std::move(turn));
        });
}

void NetworkManager::DeleteRoom(const QUuid& roomIdentity) {
    SendAfterConfirmation(serverConnection.data(), Message::Create(MessageType::roomRemoved, GuidText(roomIdentity)));
}

void NetworkManager::SearchUser(const QString& username, const QString& displayName) {
    SendWithReceipt(serverConnection, Message::Create(MessageType::SearchUser, username, displayName));
}

void NetworkManager::ShowPeersConnected() {
    SendWithReceipt(roomConnection, Message::Create(MessageType::PeersConnected));
}

bool NetworkManager::SendToRoom(const QString& message) {
    if (!IsRoomLinkUp()) {
        Toast::Show(Notices::ConnectionError);
        return false;
    }
    roomConnection->SendAsyncFrame(message);
    return true;
}

bool NetworkManager::SendGameCommand(const QString& command) {
    if (!IsRoomLinkUp()) {
        Toast::Show(Notices::ConnectionError);
        return false;
    }
    roomConnection->SendAsyncFrameGameMessage(command);
    return true;
}

bool NetworkManager::SendTextMessage(const QString& line) {
    const QString text = Message::WithoutSeparators(line).replace(ArabicYeh, PersianYeh).trimmed();
    if (text.isEmpty() || !roomConnection)
        return false;
    const int id = isJoined() ? MyIdInRoom() : roomConnection->MyViewerId;
    if (id == Seats::None)
        Toast::Show("برای گفتگو ابتدا وارد اتاق شوید.");
    else if (chatBlocked.contains(id))
        Toast::Show("ارسال پیام برای شما بسته شده است.");
    else if (ProfanityFilter::instance && ProfanityFilter::instance->ContainsProfanity(text.toLower()))
        Toast::Show("توهین و عبارت نامناسبت شناسایی شد. گزارش پیام شما ارسال شد!");
    else
        return SendToRoom(Message::CreateMessageTextMessage(id, text));
    return false;
}

void NetworkManager::SendMicState(bool isOpen) {
    if (!isRuning || !isJoined())
        return;
    if (isOpen)
        roomConnection->SendMicOpen();
    else
        roomConnection->SendMicClose();
}

void NetworkManager::SendStartGame() {
    SendAfterConfirmation(roomConnection.data(), Message::Create(MessageType::StartGame));
}

void NetworkManager::DoChangeSenario(int id) {
    if (phase != Phase::lobby)
        return;
    if (IsRoomLinkUp() && !MayChangeScenario())
        return Toast::Show("شما دسترسی لارم را ندارید");
    SendToRoom(Message::Create(MessageType::ChangeSenario, id));
}

bool NetworkManager::MayChangeScenario() const {
    if (const std::optional<bool> lobbyRight = neighbours.management->CanLobby())
        return *lobbyRight;
    const auto& account = GameState::instance->CashUserData;
    return (account && AccessType::IsStaff(account->AccType)) || Seats::IsModerator(MyIdInRoom()) ||
           roomConnection->roomDetail.CreatorUsername.compare(SignedInUsername(), Qt::CaseInsensitive) == 0;
}

void NetworkManager::PauseGame() {
    if (neighbours.scenarios->NewProtocolRoom())
        neighbours.scenarios->SubmitControl("control.pause", std::nullopt, "yes");
    else
        SendGameCommand(MessageGame::CreateMessagePauseGame());
}

void NetworkManager::ResumeGame() {
    if (neighbours.scenarios->NewProtocolRoom())
        neighbours.scenarios->SubmitControl("control.pause", std::nullopt, "no");
    else
        SendGameCommand(MessageGame::CreateMessageResumeGame());
}

} // namespace Dravelin
