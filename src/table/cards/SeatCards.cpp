#include "table/cards/SeatCards.h"

#include "table/cards/LobbyItem.h"

namespace Dravelin {

LobbyItem* SeatCards::CardOf(int IdInRoom) {
    const auto found = lobbyItems.find(IdInRoom);
    return found == lobbyItems.end() ? nullptr : found->second.data();
}

void SeatCards::RegisterSoundReciverLobby(int IdInroom, LobbyItem* lb) {
    lobbyItems[IdInroom] = lb;
    CleanReciver(lb, IdInroom);
}

void SeatCards::CleanReciver(const LobbyItem* card, int IdInRoom) {
    std::erase_if(lobbyItems, [&](const auto& entry) {
        const auto& [seat, registered] = entry;
        return !registered || (registered == card && seat != IdInRoom);
    });
}

void SeatCards::SetMicState(int IdInRoom, bool state) {
    if (LobbyItem* card = CardOf(IdInRoom))
        card->SetSpeakState(state);
}

} // namespace Dravelin
