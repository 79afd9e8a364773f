#include "rooms/lobby/RoomSeating.h"

#include "game/tools/AdminPanel.h"
#include "game/tools/UserPropertiesManager.h"
#include "net/NetworkManager.h"
#include "shell/UIManager.h"
#include "table/cards/GameItem.h"
#include "table/layout/DynamicRoomManager.h"
#include "table/layout/TemplatePositions.h"
#include "talk/room/RoomMicrophoneStateSync.h"
#include "talk/room/ZVoip.h"

namespace Dravelin {

QML_COMPONENT(RoomSeating)

namespace {
void ShowMembers() {
    const DynamicRoomManager& layout = *DynamicRoomManager::instance;
    const Phase phase = NetworkManager::instance->phase;
    if (phase == Phase::lobby && layout.lobbyTable)
        layout.lobbyTable->ShowMembers();
    else if (phase == Phase::Game && layout.gameTable)
        layout.gameTable->ShowMembers(Seats::FirstModerator);
    UserPropertiesManager::instnce->FollowMembers();
}

/// Players' cards outlast a lost link, during which anybody may have begun or ended to speak.
void ShowSpeakers() {
    const NetworkManager& network = *NetworkManager::instance;
    for (const RoomUser& member : network.users)
        if (LobbyItem* card = ZVoip::CardOf(member.IdInRoom))
            ClientVoice::RoomMicrophoneStateSync::ApplyIndicatorCard(*network.roomConnection, member.IdInRoom, *card);
}

/// Nobody tells who came back while the player's own link was down. A running game names those who are still away.
void ForgetLostLinks() {
    for (const auto& [seat, card] : ZVoip::lobbyItems)
        if (auto* gameCard = qobject_cast<GameItem*>(card))
            gameCard->InternetState(false);
}

/// Calls an operation of the card that stands for a seat now, if there is one.
template <class... Arguments>
auto OnCard(void (GameItem::*operation)(Arguments...)) {
    return [operation](int seat, Arguments... arguments) {
        if (auto* card = qobject_cast<GameItem*>(ZVoip::CardOf(seat)))
            (card->*operation)(arguments...);
    };
}

void RefreshProfiles() {
    for (const auto& [seat, card] : std::map(ZVoip::lobbyItems))
        if (card)
            card->RefreshClientProfile();
}

void CloseTools() {
    UserPropertiesManager::instnce->Close();
    hide(AdminPanel::instance->element());
    hide(UIManager::instance->emojiPanelLobby);
}

void LeaveLobby() {
    CloseTools();
    DynamicRoomManager::instance->isNight = false;
    if (TemplatePositions* table = DynamicRoomManager::instance->lobbyTable)
        table->Clear();
}
} // namespace

void RoomSeating::OnCreated() {
    ConnectCards();
    ConnectTools();
}

void RoomSeating::ConnectCards() {
    const RoomEvents* room = NetworkManager::instance->roomEvents;
    connect(room, &RoomEvents::roomChosen, this, [](const RoomDetails& chosen) {
        DynamicRoomManager::instance->EnterRoom(chosen.roomLocationIndex, chosen.roomChairIndex);
    });
    connect(room, &RoomEvents::lobbyEntered, this, ShowMembers);
    connect(room, &RoomEvents::membersListed, this, ShowMembers);
    connect(room, &RoomEvents::membersListed, this, ShowSpeakers);
    connect(room, &RoomEvents::memberAdded, this, ShowMembers);
    connect(room, &RoomEvents::memberRemoved, this, ShowMembers);
    connect(room, &RoomEvents::ownSeatChanged, this, ShowMembers);
    connect(room, &RoomEvents::profilesChanged, this, RefreshProfiles);

    connect(room, &RoomEvents::liked, this, OnCard(&GameItem::Like));
    connect(room, &RoomEvents::disliked, this, OnCard(&GameItem::DisLike));
    connect(room, &RoomEvents::handRaised, this, OnCard(&GameItem::Vote));
    connect(room, &RoomEvents::emojiShown, this, OnCard(&GameItem::Emoji));
    connect(room, &RoomEvents::memberLinkChanged, this, OnCard(&GameItem::InternetState));
    connect(room, &RoomEvents::ownLinkChanged, this, ForgetLostLinks);
    connect(room, &RoomEvents::microphoneChanged, this, ZVoip::SetMicState);
}

void RoomSeating::ConnectTools() {
    const RoomEvents* room = NetworkManager::instance->roomEvents;
    connect(room, &RoomEvents::left, this, LeaveLobby);

    const GameEvents* game = NetworkManager::instance->gameEvents;
    connect(game, &GameEvents::gameStarted, this, LeaveLobby);
    connect(game, &GameEvents::gameResumed, this, LeaveLobby);
    connect(game, &GameEvents::gameFinished, this, CloseTools);
}

} // namespace Dravelin
