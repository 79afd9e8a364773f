#include "net/NetworkManager.h"

#include "core/Rest.h"
#include "net/Credentials.h"
#include "net/Notices.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "shell/audio/Narator.h"
#include "shell/pages/Page.h"
#include "ui/Toast.h"
#include "ui/UiAccessRules.h"

namespace Dravelin {
namespace {

constexpr int NoMusic = -1;
constexpr int HomeMusic = 0;
/// A watched game may be slow to answer; until it does, the player is free to do something else.
constexpr double WatchLoaderSeconds = 7;

void RequestMusic(int state) {
    if (MusicPlayer::instance)
        MusicPlayer::instance->SetState(state);
}

void SetPageShown(QPointer<QQuickItem> UIManager::* page, bool shown) {
    if (UIManager::instance)
        setShown(UIManager::instance->*page, shown);
}

} // namespace

QML_COMPONENT(NetworkManager)

NetworkManager::NetworkManager() {
    resetFilterRoom();
    // Connected before any screen, so pages make way before the room's own one shows.
    const auto closePages = [this](auto* events, auto signal, Page::Event event) {
        connect(events, signal, this, [event] { Page::Tell(event); });
    };
    closePages(roomEvents, &RoomEvents::LobbyEntered, Page::RoomEntry);
    closePages(gameEvents, &GameEvents::GameResumed, Page::RoomEntry);
    closePages(gameEvents, &GameEvents::GameStarted, Page::GameStart);
    closePages(roomEvents, &RoomEvents::Left, Page::RoomExit);
}

void NetworkManager::OnCreated() {
    if (MusicPlayer::instance)
        MusicPlayer::instance->isInRoom.AnswerBy(this, [this] { return IsRoomLinkUp(); });
    if (Narator::instance)
        Narator::instance->raviIndex.AnswerBy(this, [this] { return RaviIndex; });
    UiAccessRules::presence.AnswerBy(
        this, [this] { return RoomPresence{isRuning && phase == Phase::Game, ViewGameMode, MyIdInRoom()}; });
}

void NetworkManager::OnFrame() {
    QueueMainThread.RunWaiting();
    // Talk is carried by frames, and so are the clocks of a game.
    if (roomConnection)
        Rest::PutOff();
    if (!isJoined()) {
        m_lastPing = Time::Real();
    } else if (Time::Real() - m_lastPing >= PingSeconds) {
        m_lastPing = Time::Real();
        roomConnection->KeepAlive();
    }
}

void NetworkManager::OnDestroyed() {
    m_answerDeadline.Stop();
    if (roomConnection)
        roomConnection->EndWithClient();
    delete roomConnection;
    delete serverConnection;
}

void NetworkManager::SetBaseUI(QQuickItem* phaseUI, QQuickItem* mic, QQuickItem* speaker, QQuickItem* level) {
    CurentPhaseUI = phaseUI;
    btnMic = mic;
    btnSpeaker = speaker;
    sliderLevel = level;
}

void NetworkManager::ShowPhaseUI(QQuickItem* phaseUI) {
    if (CurentPhaseUI != phaseUI)
        hide(CurentPhaseUI);
    CurentPhaseUI = phaseUI;
    show(phaseUI);
}

void NetworkManager::BeginWait(Deadline::Answer answer) {
    m_loader = LoaderHold();
    m_loaderLimit.Stop();
    const auto giveUp = [this] {
        m_loader.reset();
        if (roomConnection && !roomConnection->HasEntered())
            roomConnection->TerminateRoom({}, Notices::Unreachable);
        else
            Toast::Show(Notices::NoAnswer);
        if (serverConnection)
            serverConnection->GiveUpRoom();
    };
    m_answerDeadline.Start(giveUp, answer);
}

void NetworkManager::EndWait() {
    if (!m_answerDeadline.IsRunning())
        return;
    m_answerDeadline.Stop();
    m_loaderLimit.Stop();
    m_loader.reset();
    if (serverConnection)
        serverConnection->GiveUpRoom();
}

QSet<QUuid> NetworkManager::OwnRooms() const {
    QSet<QUuid> own;
    for (const RoomDefenation& room : rooms)
        if (room.CreatorUsername.compare(SignedInUsername(), Qt::CaseInsensitive) == 0)
            own.insert(room.roomIdentity);
    return own;
}

void NetworkManager::start() {
    resetFilterRoom();
    isRuning = true;
    if (gameType != GameType::CustomRoom)
        return;
    EndLobbyLink();
    serverConnection = new ServerConnection(*this, ServerAddress, ServerPort, SignedInUsername());
    serverConnection->Start();
    emit lobbyEvents->StateChanged();
}

void NetworkManager::end() {
    EndRoomLink();
    isRuning = false;
    EndLobbyLink();
    EndWait();
    resetFilterRoom();
}

void NetworkManager::resetFilterRoom() {
    filterRoomByNameRoom.clear();
    filterRoomBySenarioIndexs = {0, 1, 2, 3, 4, 5, 6, 7, 8};
}

void NetworkManager::ConnectToRoom(GameType type, const RoomDetails& room) {
    RoomDetails target = room;
    target.gameType = type;
    OpenRoomLink(target, RoomConnection::Purpose::Lobby, {});
}

void NetworkManager::WatchGame(const RoomDetails& room) {
    OpenRoomLink(room, RoomConnection::Purpose::Watch, {});
    m_loaderLimit.Start(WatchLoaderSeconds, [this] { m_loader.reset(); });
}

std::optional<LastGameinfo> NetworkManager::GameToReturnTo() {
    const std::optional<LastGameinfo> last = Dal::GetLastGameInfo();
    const bool isOwn = last && last->username.compare(SignedInUsername(), Qt::CaseInsensitive) == 0;
    return isOwn && Dal::GetBackToGameActivated() ? last : std::nullopt;
}

void NetworkManager::BackToLastGame() {
    SetPageShown(&UIManager::panelBackToGame, false);
    const std::optional<LastGameinfo> last = GameToReturnTo();
    if (!last)
        return Toast::Show("بازی به اتمام رسیده است!");
    serverModel = Dal::GetServerModel().value_or(serverModel);
    OpenRoomLink(last->roomDetail, RoomConnection::Purpose::BackToGame, last->passwordRoom);
    RoleIndex = Dal::GetLastGameRoleIndex();
    rolesInGame = Dal::GetLastGameRolesInGame();
}

void NetworkManager::OpenRoomLink(RoomDetails room, RoomConnection::Purpose purpose, const QString& password) {
    EndRoomLink();
    if (purpose != RoomConnection::Purpose::Lobby)
        room.phase = Phase::Game;
    room.roomChairIndex = std::max(room.roomChairIndex, 0);

    isRuning = true;
    gameType = room.gameType;
    phase = room.phase;
    gameMode = room.SenarioIndex;
    RaviIndex = room.RaviIndex;
    PasswordRoom = password;
    roomConnection = new RoomConnection(*this, room, SignedInUsername(), purpose);
    roomConnection->Start();
    BeginWait();
    emit roomEvents->RoomChosen(room);
}

void NetworkManager::JoinRoom(int roomId, const QString& password) {
    if (!CanAskToEnter(password))
        return;
    if (!roomConnection->SendJoin(roomId, password)) {
        const QString notice =
            "اطلاعات شخصی‌سازی هنوز آماده نیست؛ دوباره تلاش کنید.";
        // A quick match shows no room before the player has a seat, so there is no page to stay on.
        return roomConnection->HasEntered() ? Toast::Show(notice) : roomConnection->TerminateRoom({}, notice);
    }
    BeginWait();
    RequestMusic(NoMusic);
}

void NetworkManager::JoinAsViewer(int roomId, const QString& password) {
    if (!CanAskToEnter(password))
        return;
    roomConnection->SendWatch(roomId, password);
    BeginWait();
    RequestMusic(NoMusic);
}

bool NetworkManager::CanAskToEnter(const QString& password) {
    if (!IsRoomLinkUp())
        Toast::Show(Notices::NotConnected, 2);
    else if (!Message::CanCarry(password))
        Toast::Show(Notices::InvalidInput, 4);
    else
        return !isJoined();
    return false;
}

void NetworkManager::LeftRoom() {
    if (LobbyState() == LinkState::Ended)
        return ShutDownNetworkManager(true, false);
    EndRoomLink();
    gameType = GameType::CustomRoom;
    hide(CurentPhaseUI);
    SetPageShown(&UIManager::panelRooms, true);
    RequestMusic(HomeMusic);
    RefreshRooms();
}

void NetworkManager::LeftRoomAndEndServer() {
    QueueMainThread.Clear();
    end();
}

void NetworkManager::ShutDownNetworkManager(bool showMainGamePanel, bool ShowCurentPhaseUi) {
    LeftRoomAndEndServer();
    if (showMainGamePanel) {
        SetPageShown(&UIManager::PanelMain, true);
        GameState::instance->ReloadMainDataAndRefreshMainPage();
        RequestMusic(HomeMusic);
    } else {
        // A sign-out: the next account has a type of its own, and chooses its own clocks.
        AccType.reset();
        talkTime = {};
    }
    setShown(CurentPhaseUI, ShowCurentPhaseUi);
    emit ShutDown();
}

void NetworkManager::EndRoomLink() {
    const QPointer<RoomConnection> link = std::exchange(roomConnection, nullptr);
    if (!link)
        return;
    link->End();
    // One of its own handlers may be running.
    link->deleteLater();
    EndWait();
    static_cast<RoomState&>(*this) = {};
    phase = Phase::lobby;
    PasswordRoom.clear();
    emit roomEvents->Left();
}

void NetworkManager::EndLobbyLink() {
    const QPointer<ServerConnection> link = std::exchange(serverConnection, nullptr);
    if (!link)
        return;
    link->End();
    link->deleteLater();
    ClearRooms();
    emit lobbyEvents->StateChanged();
}

void NetworkManager::ClearRooms() {
    rooms.clear();
    emit lobbyEvents->RoomsChanged();
}

} // namespace Dravelin
