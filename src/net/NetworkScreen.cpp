// What NetworkManager does on the screen. Nothing else in this folder knows it: the links tell what has happened.

#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "net/RoomPlayer.h"
#include "protocol/messages/WireJson.h"
#include "services/legacy/MorvaneService.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "shell/audio/Narator.h"
#include "shell/pages/Page.h"
#include "ui/Toast.h"
#include "ui/UiAccessRules.h"
#include "ui/dialogs/ConfirmManager.h"
#include "ui/text/InteractionText.h"

namespace Dravelin {
namespace {

constexpr auto GameIsOver = "بازی به اتمام رسیده است!";

/// The interrupted game of the signed-in account. Another account's stays stored, and is none of this one's business.
std::optional<LastGameinfo> GameToReturnTo() {
    const std::optional<LastGameinfo> last = Dal::GetLastGameInfo();
    const bool isOwn = last && RoomPlayer::Is(last->username);
    return isOwn && Dal::GetBackToGameActivated() ? last : std::nullopt;
}

} // namespace

void NetworkManager::OnCreated() {
    connect(this, &NetworkManager::told, &Toast::Show);
    connect(this, &NetworkManager::waitChanged, UIManager::instance, &UIManager::SetLoaderVisible);
    connect(this, &NetworkManager::waitChanged, this, [this](bool isWaiting) {
        // What a room's last game has played would otherwise go on until its next one begins.
        if (isWaiting && IsRoomLinkUp())
            MusicPlayer::instance->SetState(MusicPlayer::Silence);
    });
    connect(roomEvents, &RoomEvents::ownMicrophoneBoosted, UIManager::instance, &UIManager::SetAutoGain);
    // Connected before any screen, so pages make way before the room's own one shows.
    const auto closePages = [this](auto* events, auto signal, Page::Event event) {
        connect(events, signal, this, [event] { Page::Tell(event); });
    };
    closePages(roomEvents, &RoomEvents::lobbyEntered, Page::RoomEntry);
    closePages(gameEvents, &GameEvents::gameResumed, Page::RoomEntry);
    closePages(gameEvents, &GameEvents::gameStarted, Page::GameStart);
    connect(roomEvents, &RoomEvents::left, this, [](bool wasAwaited) {
        if (!wasAwaited)
            Page::Tell(Page::RoomExit);
        MusicPlayer::instance->SetState(MusicPlayer::Home);
    });

    MusicPlayer::instance->isInRoom.AnswerBy(this, [this] { return IsRoomLinkUp(); });
    Narator::instance->raviIndex.AnswerBy(this, [this] { return RaviIndex; });
    UiAccessRules::presence.AnswerBy(this,
                                     [this] { return RoomPresence{phase == Phase::Game, ViewGameMode, MyIdInRoom()}; });
}

void NetworkManager::ShowPhaseUI(QQuickItem* phaseUI) {
    if (CurentPhaseUI != phaseUI)
        hide(CurentPhaseUI);
    CurentPhaseUI = phaseUI;
    show(phaseUI);
}

void NetworkManager::SendAfterConfirmation(GameServerLink* link, const QString& message, const ConfirmWords& question) {
    if (ConfirmManager* asker = UIManager::instance->confirmManager)
        asker->Ask(question, [this, link = QPointer(link), message] { Send(link, message); });
}

void NetworkManager::DeleteRoom(const QUuid& roomIdentity) {
    const auto room = std::ranges::find(rooms, roomIdentity, &RoomDefenation::roomIdentity);
    if (room == rooms.end())
        return emit told(Notices::RoomRemoved);
    const QString name = InteractionText::Quoted(room->displayName.isEmpty() ? room->name : room->displayName);
    QString text = QString("اتاق %1 برای همه بسته می‌شود. ").arg(name);
    // The number stays beside its word.
    const QString members = QString::number(room->userCount) + "\u00A0نفر در آن ";
    text += room->userCount < 1          ? QString("کسی در آن ننشسته است.")
            : room->phase == Phase::Game ? members + "بازی می‌کنند."
                                         : members + "نشسته‌اند.";
    // After the game they belong to those who won them.
    if (room->phase != Phase::Resault && neighbours.management->CompetitionKindFor(roomIdentity) == u"public")
        text +=
            " رقابتش لغو می‌شود و الماس‌های جوایز به سازنده‌اش برمی‌گردد.";
    SendAfterConfirmation(serverConnection, Message::Create(MessageType::roomRemoved, GuidText(roomIdentity)),
                          {.title = "حذف اتاق", .text = text, .yes = "حذف", .iconName = "delete", .isDangerous = true});
}

void NetworkManager::SendStartGame() {
    const auto players = int(std::ranges::count_if(users, Seats::IsPlayer, &RoomUser::IdInRoom));
    const int free = roomConnection ? roomConnection->roomDetail.MaxUser - players : 0;
    const QString text = (free > 0 ? QString("%1 صندلی هنوز خالی است. ").arg(free) : QString()) +
                         QString("بازی با همین %1 نفر شروع شود؟").arg(players);
    SendAfterConfirmation(roomConnection, Message::Create(MessageType::StartGame),
                          {.title = "شروع بازی", .text = text, .yes = "شروع", .iconName = "play_arrow"});
}

void NetworkManager::SendCreateRoom(const QString& message) {
    // The loader keeps the player from asking again while another call moves gems.
    WithGemTurn(
        [self = QPointer(this), link = QPointer(serverConnection), message, loader = LoaderHold()](GemTurn turn) {
            if (!self)
                return;
            if (!link || !link->isAuthenticated) {
                emit self->lobbyEvents->roomRefused();
                return emit self->told(Notices::NotConnected, 2);
            }
            self->BeginWait();
            link->OrderRoom(message, std::move(turn));
        });
}

void NetworkManager::OfferLastGame() {
    if (GameToReturnTo())
        show(UIManager::instance->panelBackToGame);
}

void NetworkManager::OfferUnreachedGame() {
    OfferLastGame();
    const std::optional<LastGameinfo> last = GameToReturnTo();
    if (!last || last->roomDetail.roomIdentity.isNull())
        return;
    MorvaneService::instance->GetRoomIsOver(GuidText(last->roomDetail.roomIdentity), [this] {
        // The player may be on the way back again, or in another game.
        if (!isShown(UIManager::instance->panelBackToGame))
            return;
        Dal::SetBackToGameActivated(false);
        hide(UIManager::instance->panelBackToGame);
        emit told(GameIsOver);
    });
}

void NetworkManager::BackToLastGame() {
    hide(UIManager::instance->panelBackToGame);
    const std::optional<LastGameinfo> last = GameToReturnTo();
    if (!last)
        return emit told(GameIsOver);
    serverModel = Dal::GetServerModel().value_or(serverModel);
    OpenRoomLink(last->roomDetail, RoomConnection::Purpose::BackToGame, last->passwordRoom);
    RoleIndex = Dal::GetLastGameRoleIndex();
    rolesInGame = Dal::GetLastGameRolesInGame();
}

void NetworkManager::LeftRoom() {
    if (LobbyState() == LinkState::Ended)
        return ShutDownNetworkManager(true, false);
    EndRoomLink();
    gameType = GameType::CustomRoom;
    hide(CurentPhaseUI);
    show(UIManager::instance->panelRooms);
    RefreshRooms();
}

void NetworkManager::ShutDownNetworkManager(bool showMainGamePanel, bool ShowCurentPhaseUi) {
    LeftRoomAndEndServer();
    if (showMainGamePanel) {
        show(UIManager::instance->PanelMain);
        GameState::instance->ReloadMainDataAndRefreshMainPage();
    } else {
        // A sign-out: the next account has a type of its own, and chooses its own clocks.
        AccType.reset();
        talkTime = {};
    }
    setShown(CurentPhaseUI, ShowCurentPhaseUi);
    emit shutDown();
}

} // namespace Dravelin
