#include "talk/room/MicrophoneRight.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "settings/GameState.h"
#include "talk/room/ZVoip.h"

namespace Dravelin {

QML_COMPONENT(MicrophoneRight)

namespace {
bool IsNewerGame() {
    const NetworkManager& network = *NetworkManager::instance;
    return network.phase == Phase::Game && network.roomConnection && network.roomConnection->InteractionProtocol;
}
} // namespace

void MicrophoneRight::OnCreated() {
    const NetworkManager& network = *NetworkManager::instance;
    const RoomEvents* room = network.roomEvents;
    connect(room, &RoomEvents::microphoneRightChanged, this, &MicrophoneRight::HearRoom);
    connect(room, &RoomEvents::controlsChanged, this, &MicrophoneRight::Refresh);
    connect(room, &RoomEvents::left, this, [this] { SetWord({}); });
    connect(room, &RoomEvents::ownSeatChanged, this,
            [this](int seat) { SetWord(Seats::IsSeat(seat) ? m_word : std::nullopt); });
    // In a game only a new word gives it back.
    connect(room, &RoomEvents::ownLinkChanged, this, [this] {
        const bool isLost = NetworkManager::instance->phase == Phase::Game && m_word == true;
        SetWord(isLost ? std::nullopt : m_word);
    });
    const GameEvents* game = network.gameEvents;
    connect(game, &GameEvents::gameStarted, this, [this] { SetWord({}); });
    connect(game, &GameEvents::gameResumed, this, [this] { SetWord({}); });
}

bool MicrophoneRight::IsAllowed() const {
    const NetworkManager& network = *NetworkManager::instance;
    const int seat = network.MyIdInRoom();
    if (!network.IsRoomLinkUp() || !Seats::IsSeat(seat))
        return false;
    const bool isModerator = Seats::IsModerator(seat);
    if (network.phase == Phase::Game)
        return m_word.value_or(isModerator && !IsNewerGame());
    return m_word.value_or(true) && (!network.LockMic || isModerator || RoomPlayer::IsCreator());
}

void MicrophoneRight::HearRoom(int id, bool isAllowed) {
    if (id != NetworkManager::instance->MyIdInRoom() || IsNewerGame())
        return;
    Refresh();
    m_hasNewTurn = isAllowed && (m_hasNewTurn || !IsAllowed());
    SetWord(isAllowed);
}

void MicrophoneRight::SetMicrophonePermission(bool allowed) {
    if (IsNewerGame())
        SetWord(allowed);
}

void MicrophoneRight::SetQuotaLock(bool isLocked) {
    if (std::exchange(m_isQuotaLocked, isLocked) != isLocked)
        Refresh();
}

void MicrophoneRight::SetWord(std::optional<bool> word) {
    m_word = word;
    Refresh();
}

/// By now the board has carried out what came with the right, which may be the night.
void MicrophoneRight::OnLateFrame() {
    const NetworkManager& network = *NetworkManager::instance;
    if (std::exchange(m_hasNewTurn, false) && network.phase == Phase::Game && Seats::IsPlayer(network.MyIdInRoom()) &&
        !ZVoip::instance->isNight && GameState::instance->autoMic && isFree && !ZVoip::instance->Activated)
        ZVoip::instance->DoService();
}

void MicrophoneRight::Refresh() {
    const NetworkManager& network = *NetworkManager::instance;
    if (m_phase != network.phase) {
        m_phase = network.phase;
        m_word.reset();
    }
    const bool isAllowed = IsAllowed();
    const bool wasFree = isFree;
    Publish(isFree, isAllowed && !m_isQuotaLocked);
    if (wasFree != isFree)
        Log::Info("Voice", isFree ? "The player may speak." : "The player may not speak.");
    if (wasFree && !isFree)
        ZVoip::instance->Deactive();

    const int seat = network.MyIdInRoom();
    Publish(hasSeat, Seats::IsSeat(seat));
    Publish(waitsForQuota, isAllowed && m_isQuotaLocked);
    Publish(microphone, ZVoip::instance->Activated ? LobbyItem::Open : isFree ? LobbyItem::Closed : LobbyItem::Locked);
    if (LobbyItem* card = ZVoip::CardOf(seat))
        card->ShowMicrophone(LobbyItem::Microphone(microphone));
}

} // namespace Dravelin
