#include "management/RoomManagementClientBridge.h"

#include "game/tools/UserPropertiesManager.h"
#include "interaction/feedback/InteractionMessageView.h"
#include "net/NetworkManager.h"
#include "protocol/AccessType.h"
#include "protocol/interaction/InteractionCodec.h"
#include "rooms/lobby/CustomRoomManager.h"
#include "settings/AccountMark.h"
#include "table/layout/DynamicRoomManager.h"

#include <QRandomGenerator>

namespace Dravelin::RoomManagementClient {

QML_COMPONENT(RoomManagementClientBridge)

namespace {

using NewScenariosClient::InteractionCodec;
using RoomManagement::MaximumStateBytes;
using RoomManagement::StateKind;

constexpr qsizetype MostSeenNotices = 128;

quint32 FreshSeed() {
    return QRandomGenerator::global()->generate();
}

} // namespace

NetworkManager& RoomManagementClientBridge::Network() const {
    return *NetworkManager::instance;
}

void RoomManagementClientBridge::OnCreated() {
    Network().neighbours.management = std::shared_ptr<RoomManagementNeighbour>(std::shared_ptr<void>(), this);
    m_randomSeed = FreshSeed();
}

void RoomManagementClientBridge::OnDestroyed() {
    if (NetworkManager::instance)
        Network().neighbours.management = std::make_shared<RoomManagementNeighbour>();
}

void RoomManagementClientBridge::OnFrame() {
    if (const bool isLive = IsLive(); std::exchange(m_wasLive, isLive) != isLive) {
        emit published();
        TellPermissions();
    }
    if (!m_wasLive || !m_state)
        return;
    Resend();
    ShowDueNotice();
}

void RoomManagementClientBridge::BeginBase(ServerConnection& lobby) {
    m_lobby = &lobby;
    m_lobbySequence = 0;
    m_pages.Clear();
    m_directory.clear();
    m_isDirectoryReady = false;
    m_account.clear();
    m_clan = 0;
    emit published();
}

void RoomManagementClientBridge::ReceiveBase(ServerConnection& lobby, const QString& payload) {
    if (m_lobby != &lobby || Network().serverConnection != &lobby)
        return;
    try {
        const auto state = InteractionCodec::Decode<RoomManagementState>(payload, MaximumStateBytes);
        if (state.Sequence <= m_lobbySequence)
            return;
        ApplyAccess(state);
        m_lobbySequence = state.Sequence;
        const auto directory = state.Kind == StateKind::Directory ? m_pages.Add(state) : std::nullopt;
        if (!directory)
            return;
        m_directory = *directory;
        m_isDirectoryReady = true;
        m_randomSeed = FreshSeed();
        emit published();
        emit Network().lobbyEvents->roomsChanged();
    } catch (const JsonError& error) {
        Log::Warning("RoomManagement", QString("Invalid room directory state. (%1)").arg(error.what()));
    }
}

void RoomManagementClientBridge::BeginRoom(RoomConnection& room) {
    if (Network().roomConnection != &room)
        return;
    ForgetRoom();
    m_room = &room;
    m_roomSequence = 0;
    emit published();
}

void RoomManagementClientBridge::LeaveRoom(RoomConnection& room) {
    if (m_room != &room)
        return;
    ForgetRoom();
    emit published();
    TellPermissions();
}

void RoomManagementClientBridge::ForgetRoom() {
    m_room = nullptr;
    m_state.reset();
    m_pending.clear();
    m_notice.reset();
    if (publicNotice)
        publicNotice->Hide();
    m_visitedRoom = {};
}

void RoomManagementClientBridge::ReceiveRoom(RoomConnection& room, const QString& payload) {
    if (m_room != &room || Network().roomConnection != &room)
        return;
    try {
        auto state = InteractionCodec::Decode<RoomManagementState>(payload, MaximumStateBytes);
        if (state.Sequence <= m_roomSequence)
            return;
        // The matchmaker's offer does not tell a room's identity; the room itself does.
        if (QUuid& identity = room.roomDetail.roomIdentity; state.Kind == StateKind::Room && identity.isNull())
            identity = state.RoomId;
        if (state.Kind == StateKind::Access)
            ReceiveAccess(state);
        else if (state.Kind == StateKind::Room && state.RoomId == room.roomDetail.roomIdentity)
            Accept(std::move(state));
    } catch (const JsonError& error) {
        Log::Warning("RoomManagement", QString("Invalid room management state. (%1)").arg(error.what()));
    }
}

void RoomManagementClientBridge::ApplyAccess(const RoomManagementState& state) {
    const LoginData& account = CachedAccount();
    if (!state.Username.isEmpty() && state.Username.compare(account.Username, Qt::CaseInsensitive) != 0)
        throw JsonError("Wrong account.");
    m_account = account.Username;
    m_clan = state.SelfClanId.value_or(0);
    Network().AccType = state.AccessType;
    if (account.AccType != state.AccessType)
        AccountMark().Change([&](LoginData& profile) { profile.AccType = state.AccessType; });
}

void RoomManagementClientBridge::ReceiveAccess(const RoomManagementState& state) {
    ApplyAccess(state);
    m_room->AccTypeLocal = state.AccessType;
    m_roomSequence = state.Sequence;
    m_isAdministrator &= state.AccessType >= AccessType::GameManager;
    // The next state of the room rules anew.
    if (m_state && m_state->CanKickFromLobby && m_state->AccessType != state.AccessType)
        m_state->CanKickFromLobby = false;
    emit published();
    TellPermissions();
}

void RoomManagementClientBridge::Accept(RoomManagementState state) {
    ApplyAccess(state);
    m_roomSequence = state.Sequence;
    m_receivedAt = Time::Real();
    m_stateEpoch = m_room->InteractionConnectionEpoch;
    m_roomWithKickRule = state.CanKickFromLobby ? state.RoomId : QUuid();
    m_kernelRoom = state.SharedKernel ? state.RoomId : QUuid();
    m_isAdministrator = state.AccessType >= AccessType::GameManager;
    m_room->AccTypeLocal = state.AccessType;
    m_state = std::move(state);

    if (std::exchange(m_noticeRoom, m_state->RoomId) != m_state->RoomId)
        m_seenNotices.clear();
    if (m_state->Notice && m_state->Notice->RemainingMs > 0 && !m_seenNotices.contains(m_state->Notice->Id)) {
        m_notice = m_state->Notice;
        m_noticeEnd = m_receivedAt + m_notice->RemainingMs / 1000.0;
    }
    if (m_state->RoomNameId > 0 && std::exchange(m_visitedRoom, m_state->RoomId) != m_state->RoomId)
        RoomLocalPreferences::Local().Visit(m_account, m_state->RoomNameId);
    ShowLook();
    emit published();
    TellPermissions();
}

void RoomManagementClientBridge::ShowLook() {
    RoomDetails& details = m_room->roomDetail;
    details.CreatorUsername = m_state->CreatorUsername;
    details.CreatorDisplayname = m_state->CreatorDisplayName;
    details.roomLocationIndex = m_state->BackgroundId;
    if (DynamicRoomManager* table = DynamicRoomManager::instance) {
        // A background that the layout does not know is ignored there.
        table->activeConfigID = m_state->BackgroundId;
        if (m_state->LobbyControlsVersion == 1 && table->ApplyLobbyChairSkin(m_state->ChairIndex))
            details.roomChairIndex = m_state->ChairIndex;
    }
    if (CustomRoomManager::instance)
        setRichText(CustomRoomManager::instance->txtCreatorDisplayname, m_state->CreatorDisplayName);
}

void RoomManagementClientBridge::TellPermissions() {
    if (CustomRoomManager::instance && m_room)
        CustomRoomManager::instance->RefreshRoomManagementPermissions();
    if (UserPropertiesManager::instnce)
        UserPropertiesManager::instnce->RefreshRoomManagementPermissions();
}

void RoomManagementClientBridge::ShowDueNotice() {
    if (!m_notice)
        return;
    const int left = int(std::ceil((m_noticeEnd - Time::Real()) * 1000));
    if (left > 0 && Network().phase != Phase::Game)
        return;
    const RoomManagementNotice notice = *std::exchange(m_notice, std::nullopt);
    if (left <= 0 || m_seenNotices.contains(notice.Id))
        return;
    m_seenNotices.append(notice.Id);
    if (m_seenNotices.size() > MostSeenNotices)
        m_seenNotices.removeFirst();
    publicNotice->Show({}, notice.Text, left);
}

} // namespace Dravelin::RoomManagementClient
