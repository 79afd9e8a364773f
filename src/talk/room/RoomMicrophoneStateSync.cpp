#include "talk/room/RoomMicrophoneStateSync.h"

#include "net/NetworkManager.h"
#include "table/cards/LobbyItem.h"
#include "table/cards/SeatCards.h"

namespace Dravelin::ClientVoice {

void RoomMicrophoneStateSync::ApplyPlayerIndicators(const RoomConnection& source, int openMask) {
    NetworkManager& network = *NetworkManager::instance;
    if (network.roomConnection != &source)
        return;
    for (RoomUser& member : network.users) {
        if (!Seats::IsPlayer(member.IdInRoom))
            continue;
        member.IsMicOpen = openMask >> member.IdInRoom & 1;
        if (LobbyItem* card = SeatCards::CardOf(member.IdInRoom))
            ApplyIndicatorCard(source, member.IdInRoom, *card);
    }
}

void RoomMicrophoneStateSync::ApplyIndicatorCard(const RoomConnection& source, int seat, LobbyItem& card) {
    NetworkManager& network = *NetworkManager::instance;
    const RoomUser* member = network.roomConnection == &source ? network.MemberAt(seat) : nullptr;
    if (member && card.IdInRoom == seat && card.usr && card.usr->IsNamed(member->Username))
        card.SetSpeakState(member->IsMicOpen);
}

} // namespace Dravelin::ClientVoice
