#include "management/PilotManagementUiPolicy.h"
#include "management/RoomManagementClientBridge.h"
#include "net/NetworkManager.h"
#include "protocol/AccessType.h"
#include "ui/text/InteractionText.h"
#include "ui/text/TextChunks.h"

#include <QRandomGenerator>

// What a player may do, as the room's last state has it.

namespace Dravelin::RoomManagementClient {

bool RoomManagementClientBridge::IsLive() const {
    return m_room && Network().roomConnection == m_room && m_room->isAuthenticated;
}

const RoomManagementState* RoomManagementClientBridge::InPhase(const QString& phase) const {
    const RoomManagementState* state = Current();
    return state && state->Phase == phase ? state : nullptr;
}

const RoomManagementGameState* RoomManagementClientBridge::Game() const {
    const RoomManagementState* state = InPhase("game");
    return state && state->SharedKernel && state->Game ? &*state->Game : nullptr;
}

std::optional<bool> RoomManagementClientBridge::CanLobby() const {
    const RoomManagementState* state = Current();
    return state ? std::optional(state->CanManageLobby && state->Phase == "lobby") : std::nullopt;
}

std::optional<bool> RoomManagementClientBridge::CanListen(bool publicOnly) const {
    const RoomManagementState* state = Current();
    return state ? std::optional(publicOnly ? state->CanListenPublic : state->CanListenFull) : std::nullopt;
}

bool RoomManagementClientBridge::HasLobbyControls() const {
    const RoomManagementState* state = Current();
    return state && state->LobbyControlsVersion == 1;
}

bool RoomManagementClientBridge::CanManagePrivacy() const {
    const RoomManagementState* state = InPhase("lobby");
    return state && HasLobbyControls() && state->CanManagePrivacy;
}

std::optional<bool> RoomManagementClientBridge::CanMoveSeats() const {
    if (!HasLobbyControls())
        return std::nullopt;
    const RoomManagementState* state = InPhase("lobby");
    return state && state->CanMoveSeats;
}

bool RoomManagementClientBridge::CanTransferOwnership() const {
    const RoomManagementState* state = InPhase("lobby");
    const auto isCreator = [state] {
        return !state->Username.isEmpty() && state->Username.compare(state->CreatorUsername, Qt::CaseInsensitive) == 0;
    };
    return state && state->CanManageLobby && (m_isAdministrator || isCreator());
}

bool RoomManagementClientBridge::CanGame() const {
    const RoomManagementState* state = InPhase("game");
    return state && state->CanManageGame && state->SharedKernel;
}

bool RoomManagementClientBridge::ModeratorSkipBlocked() const {
    return CanGame() && m_state->Game && !Allowed(RoomAction::SkipTurn) && !Allowed(RoomAction::SkipSection);
}

bool RoomManagementClientBridge::PlayerReactionsBlocked() const {
    if (Network().phase != Phase::Game || !Seats::IsPlayer(Network().MyIdInRoom()))
        return false;
    const ScenarioNeighbour& scenario = *Network().neighbours.scenarios;
    if (scenario.NewProtocolRoom())
        return scenario.IsNight();
    const RoomManagementGameState* game = Game();
    return game && game->Phase == "Night";
}

bool RoomManagementClientBridge::BlocksLobbyHandUp(const QString& message) const {
    QStringList fields;
    return IsHandUpLocked() && m_state->AccessType <= AccessType::SeniorObserver &&
           Message::TranslateMessage(message, fields) == MessageType::HandUp;
}

bool RoomManagementClientBridge::BlocksGameCommand(const QString& command) const {
    using enum MessageGameType;
    static constexpr MessageGameType reactions[] = {Like, DisLike, Emoji, Support, Hate};
    QStringList parameters;
    const MessageGameType type = MessageGame::TranslateMessage(command, parameters);
    return Blocks(type) || (PlayerReactionsBlocked() && std::ranges::count(reactions, type) > 0);
}

bool RoomManagementClientBridge::IsPilotGame() const {
    return Game() && Network().phase == Phase::Game && Network().gameMode < GameMode::FirstNewer;
}

bool RoomManagementClientBridge::Blocks(MessageGameType type) const {
    return IsPilotGame() && PilotManagementUiPolicy::Blocks(type, *Game());
}

int RoomManagementClientBridge::RemainingMs() const {
    const RoomManagementState* state = Current();
    if (!state || !state->Game)
        return 0;
    const double passed = state->Game->ClockPaused ? 0 : (Time::Real() - m_receivedAt) * 1000;
    return int(std::max(0.0, state->Game->RemainingMs - passed));
}

bool RoomManagementClientBridge::IsHandUpLocked() const {
    const RoomManagementState* state = InPhase("lobby");
    return state && state->HandUpLocked;
}

QString RoomManagementClientBridge::PinnedMessage() const {
    const RoomManagementState* state = InPhase("lobby");
    return state ? InteractionText::PlainSentence(Shortened(state->PinnedMessage.trimmed())) : QString();
}

const RoomUser* RoomManagementClientBridge::LobbyRecipient(std::optional<int> seat, const QString& username) const {
    const RoomUser* member = seat && !username.isEmpty() ? Network().MemberAt(*seat) : nullptr;
    return member && member->IsNamed(username) ? member : nullptr;
}

std::optional<bool> RoomManagementClientBridge::MayKickLobbyMember(int seat, const QString& username) const {
    if (!m_state || !m_state->CanKickFromLobby) {
        const RoomConnection* room = Network().roomConnection;
        const bool hasRuled =
            room && !m_roomWithKickRule.isNull() && room->roomDetail.roomIdentity == m_roomWithKickRule;
        return hasRuled ? std::optional(false) : std::nullopt;
    }
    const RoomManagementState* state = InPhase("lobby");
    const RoomUser* member = LobbyRecipient(seat, username);
    return state && *state->CanKickFromLobby && member && Network().phase == Phase::lobby &&
           m_room->InteractionConnectionEpoch == m_stateEpoch && !state->Username.isEmpty() &&
           !member->IsNamed(state->Username) && member->AccType <= state->AccessType &&
           (m_isAdministrator || LobbyRecipient(m_room->MyIDInRoom, state->Username));
}

std::optional<QList<int>> RoomManagementClientBridge::Sorted(const QList<RoomDefenation>& rooms) const {
    if (!HasDirectory())
        return std::nullopt;
    const RoomLocalPreferences& preferences = RoomLocalPreferences::Local();
    return RoomSortModel{SortMode(), m_account, m_clan, preferences.Recent(m_account), m_randomSeed}.Sort(rooms,
                                                                                                          m_directory);
}

RoomSortMode RoomManagementClientBridge::SortMode() const {
    return m_account.isEmpty() ? RoomSortMode::OwnAndClan : RoomLocalPreferences::Local().Sort(m_account);
}

void RoomManagementClientBridge::SetSortMode(RoomSortMode mode) {
    RoomLocalPreferences::Local().SetSort(m_account, mode);
    if (mode == RoomSortMode::Random)
        m_randomSeed = QRandomGenerator::global()->generate();
    emit published();
    emit Network().lobbyEvents->roomsChanged();
}

QString RoomManagementClientBridge::CompetitionKindFor(const QUuid& room) const {
    const QString friendly = "friendly";
    const QString kind = HasDirectory() ? m_directory.value(room).CompetitionKind : friendly;
    return kind == "public" || kind == "official" ? kind : friendly;
}

} // namespace Dravelin::RoomManagementClient
