#include "game/board/GameSession.h"

#include "game/actions/NaghshUIBinder.h"
#include "game/board/ActionEchoes.h"
#include "game/board/BtnRoleViewAnimationmanager.h"
#include "game/board/GamePlayManager.h"
#include "media/roles/SelfRoleReveal.h"
#include "media/roles/SelfRoleUi.h"
#include "media/scenarios/ScenarioAssetCatalog.h"
#include "net/NetworkManager.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "shell/audio/Narator.h"
#include "table/cards/GameItem.h"
#include "table/layout/TemplatePositions.h"
#include "ui/Toast.h"
#include "ui/dialogs/ConfirmManager.h"
#include "ui/text/InteractionText.h"
#include "ui/text/TextChunks.h"

namespace Dravelin {
namespace {
/// A game that has no state for so long must not hold its players.
constexpr double ExitAfterDownSeconds = 15;

/// Whether a state is to come at the start already. A classic game begins without one.
bool IsStateDue() {
    const NetworkManager& network = *NetworkManager::instance;
    return network.gameMode > GameMode::Masson || network.neighbours.scenarios->NewProtocolRoom();
}
} // namespace

QML_COMPONENT(GameSession)

void GameSession::OnCreated() {
    connect(board, &GamePlayManager::awarded, this, &GameSession::ShowResault);
    connect(roleReveal, &NaghshUIBinder::finished, this, &GameSession::RoleViewFinished);

    Narator::instance->scenarioVoice = [](int narrator, const QString& id) {
        const auto* assets = NewScenariosClient::ScenarioAssetCatalog::Instance();
        return assets ? assets->TryGetVoice(narrator, id) : AudioClip();
    };

    const GameEvents* game = NetworkManager::instance->gameEvents;
    connect(game, &GameEvents::gameStarted, this, &GameSession::StartGame);
    connect(game, &GameEvents::gameResumed, this, [this] {
        PrepareBoard();
        ShowBoard();
    });
    connect(game, &GameEvents::gameFinished, this, &GameSession::OfferExit);
    connect(game, &GameEvents::ownRoleChanged, this, &GameSession::ChangeOwnRole);
    connect(game, &GameEvents::gameGone, this, &GameSession::TellGameIsOver);
    connect(game, &GameEvents::roomSilent, this, &GameSession::ShowSilence);
    connect(game, &GameEvents::gameCommand, this, [this](MessageGameType type, const QStringList& parameters) {
        board->Do(type, parameters);
        board->RunQueuedActions();
        if (type == MessageGameType::CurentStateGamePlayer) {
            EndExitOffer();
            EndLateReveal();
        }
    });

    const RoomEvents* room = NetworkManager::instance->roomEvents;
    // Not with each new board, which would uncover the role whenever the link comes back.
    connect(room, &RoomEvents::roomChosen, roleCard, &BtnRoleViewAnimationmanager::ResetState);
    connect(room, &RoomEvents::chatReceived, this, &GameSession::EchoViewerChat);
    connect(room, &RoomEvents::left, this, &GameSession::ClearBoard);
    connect(room, &RoomEvents::ownLinkChanged, this, &GameSession::ShowOwnLink);
    // A seat that is left and taken again during a game keeps its card.
    connect(room, &RoomEvents::memberAdded, this,
            [this](const RoomUser& member) { board->SetstateInternetDisconnect(member.IdInRoom, false); });
    // The picture of the own role is bound to one connection, and goes with it.
    connect(room, &RoomEvents::membersListed, this, &GameSession::ChangeOwnRole);
    connect(room, &RoomEvents::membersListed, this, &GameSession::FollowSeats);
}

void GameSession::StartGame() {
    PrepareBoard();
    if (IsStateDue())
        AwaitState();
    if (!isPlayer)
        return ShowBoard();
    // The room may have played before, with a first day of its own.
    Dal::SetLastChalenge({});
    // A newer game's state may come before its start.
    if (IsPastIntroduction()) {
        EndExitOffer();
        return ShowBoard();
    }
    show(roleReveal->element());
    BindRoleReveal();
    roleReveal->StartRoleView();
}

void GameSession::PrepareBoard() {
    NetworkManager& network = *NetworkManager::instance;
    ClearBoard();
    Publish(isPlayer, !network.ViewGameMode && Seats::IsPlayer(network.MyIdInRoom()));
    Publish(isModerator, Seats::IsModerator(network.MyIdInRoom()));

    // The page stands ready behind the role reveal, so that no command finds the table hidden.
    network.ShowPhaseUI(panelGame);
    SeatPlayers();
    board->rolesInGame = network.rolesInGame;
    setShown(board->SwipeUI, isModerator);
    setShown(board->btnExitGame, !isPlayer);
    ShowOwnRole();

    UIManager::instance->SetBgGame(GameTime::Day);
    Narator::instance->ResetPlayer();
    MusicPlayer::instance->SetState(MusicPlayer::RoleView);
}

void GameSession::SeatPlayers() {
    table->ShowMembers();
    for (int seat = 0; seat < Seats::PlayerCount; ++seat)
        if (GameItem* card = table->CardAt(seat))
            board->PlayerInstantiated[seat] = card;
}

/// A room that arranges its seats anew for a game may list them only after the start.
void GameSession::FollowSeats() {
    NetworkManager& network = *NetworkManager::instance;
    const auto hasMoved = [&](const GameItem* card) {
        const RoomUser* member = network.MemberNamed(card->usr->Username);
        return member && Seats::IsPlayer(member->IdInRoom) && member->IdInRoom != card->IdInRoom;
    };
    if (network.phase == Phase::Game && std::ranges::any_of(board->Cards(), hasMoved))
        SeatPlayers();
}

void GameSession::ClearBoard() {
    hide(roleReveal->element());
    hide(panelReconnecting);
    m_exitOffer.Stop();
    Publish(isOver, false);
    board->ResetGame();
    table->Clear();
    SelfRoleUi::ClearAll();
    Publish(isPlayer, false);
    Publish(isModerator, false);
}

void GameSession::ShowOwnRole() {
    const NetworkManager& network = *NetworkManager::instance;
    if (isPlayer && SelfRoleUi::NeedsAssignment(imgRole))
        SelfRoleUi::TryHandle(imgRole, network.neighbours.scenarios->NewProtocolRoom(), network.gameMode,
                              network.RoleIndex);
}

void GameSession::ChangeOwnRole() {
    ShowOwnRole();
    // While the old one holds it is the same, and an open card would only blink.
    const SelfRoleReveal* role = roleReveal->deliveredRole;
    if (roleReveal->IsActive() && role && !role->Holds())
        BindRoleReveal();
}

void GameSession::BindRoleReveal() {
    const NetworkManager& network = *NetworkManager::instance;
    roleReveal->BindDeliveredRole(network.neighbours.scenarios->NewProtocolRoom(), network.gameMode, network.RoleIndex);
}

void GameSession::ShowOwnLink(bool isDown) {
    Publish(isSilent, false);
    setShown(panelReconnecting, isDown);
    if (isDown)
        AwaitState();
}

/// The wait goes on over links that come back and drop again.
void GameSession::AwaitState() {
    if (!m_exitOffer.IsRunning())
        m_exitOffer = After(Seconds(ExitAfterDownSeconds), [this] { OfferExit(); });
}

void GameSession::EndExitOffer() {
    m_exitOffer.Stop();
    Publish(isOver, false);
    setShown(board->btnExitGame, !isPlayer || board->isLocalPlayerDye);
}

void GameSession::TellGameIsOver() {
    Publish(isOver, true);
    hide(roleReveal->element());
    board->Do(MessageGameType::ClearActionPanel);
    board->Do(MessageGameType::ClearActionPanelDay);
    board->ResetTimerAndStop();
    board->HideAllPanels();
    Toast::Show("بازی به اتمام رسیده است!");
    OfferExit();
}

void GameSession::EchoViewerChat(int id, const QString& text) {
    if (Seats::IsViewer(id) && NetworkManager::instance->phase == Phase::Game)
        board->parentLoopBack->Add(
            {.text = InteractionText::Plain(Shortened(text, LongestSaying)), .isForcedClode = true});
}

/// A game that was broken off brings no awards, and must not hold its players.
void GameSession::OfferExit() {
    m_isExitLent = false;
    if (NetworkManager::instance->phase == Phase::Game)
        show(board->btnExitGame);
}

void GameSession::ShowSilence(bool lasts) {
    Publish(isSilent, lasts);
    setShown(panelReconnecting, lasts);
    if (lasts) {
        const bool wasOffered = isShown(board->btnExitGame);
        OfferExit();
        m_isExitLent = !wasOffered;
    } else if (std::exchange(m_isExitLent, false)) {
        setShown(board->btnExitGame, !isPlayer || board->isLocalPlayerDye);
    }
}

void GameSession::LeaveGame() {
    const RoomConnection* room = NetworkManager::instance->roomConnection;
    if (!isModerator || !room || room->IsGameOver())
        return board->ExitFromGame();
    const QString text =
        "شما گردانندهٔ آن هستید. اگر بیرون بروید، از صفحهٔ اصلی می‌توانید به آن برگردید.";
    const ConfirmWords question{
        .title = "بازی هنوز تمام نشده است", .text = text, .yes = "خروج", .iconName = "logout", .isDangerous = true};
    UIManager::instance->confirmManager->Ask(question, [this] { board->ExitFromGame(); });
}

bool GameSession::IsPastIntroduction() const {
    return board->NumberDay > 1 || board->IsNight() || NetworkManager::instance->neighbours.scenarios->IsPastReveal();
}

void GameSession::EndLateReveal() {
    if (roleReveal->IsActive() && IsPastIntroduction())
        RoleViewFinished();
}

void GameSession::RoleViewFinished() {
    hide(roleReveal->element());
    ShowBoard();
}

bool GameSession::IsBoardShown() const {
    return isShown(panelGame) && !isShown(roleReveal->element());
}

void GameSession::ShowBoard() {
    NetworkManager& network = *NetworkManager::instance;
    if (IsBoardShown() && network.roomConnection)
        network.neighbours.scenarios->GamePanelReady(*network.roomConnection);
}

void GameSession::ShowResault() {
    NetworkManager& network = *NetworkManager::instance;
    if (network.phase == Phase::lobby)
        return;
    network.phase = Phase::Resault;
    hide(roleReveal->element());
    // The moderator may be about to leave.
    hide(UIManager::instance->confirmManager->element());
    board->rolesInGame.clear();
    board->ResetTimerAndStop();
    board->HideAllPanels();
    if (!network.ViewGameMode)
        Dal::SetBackToGameActivated(false);
    if (UIManager::instance->panelResault)
        network.ShowPhaseUI(UIManager::instance->panelResault);
    else
        show(board->btnExitGame);
    emit resultsShown();
}

} // namespace Dravelin
