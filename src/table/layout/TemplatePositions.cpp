#include "table/layout/TemplatePositions.h"

#include "engine/scene/Stage.h"
#include "media/entry/PreparedPlayerCardPool.h"
#include "net/NetworkManager.h"
#include "table/cards/GameItem.h"
#include "table/layout/DynamicRoomManager.h"

namespace Dravelin {

QML_COMPONENT(TemplatePositions)

void TemplatePositions::OnCreated() {
    for (int seat = 0; seat < Seats::Count; ++seat)
        positions << instantiate(templateAnchor, anchorHolder, {{"seat", seat}});
    if (DynamicRoomManager* layout = DynamicRoomManager::instance)
        (game ? layout->gameTable : layout->lobbyTable) = this;
}

void TemplatePositions::OnShown() {
    if (DynamicRoomManager::instance)
        DynamicRoomManager::instance->SetDummyPosition();
}

GameItem* TemplatePositions::CardAt(int seat) const {
    return Seats::IsSeat(seat) ? m_cards[seat].data() : nullptr;
}

int TemplatePositions::PlayerSpan() const {
    int span = Seats::PlayerCount;
    while (span > 0 && !m_cards[span - 1])
        --span;
    return span;
}

void TemplatePositions::ShowMembers(int firstSeat) {
    std::array<std::optional<RoomUser>, Seats::Count> members;
    for (const RoomUser& member : NetworkManager::instance->Members())
        if (Seats::IsSeat(member.IdInRoom))
            members[member.IdInRoom] = member;

    for (int seat = firstSeat; seat < Seats::Count; ++seat) {
        const GameItem* card = CardAt(seat);
        if (card && !(members[seat] && card->usr && card->usr->Username == members[seat]->Username))
            RemoveItem(seat);
    }
    if (DynamicRoomManager::instance)
        DynamicRoomManager::instance->Refresh();
    for (int seat = firstSeat; seat < Seats::Count; ++seat)
        if (members[seat])
            Seat(*members[seat]);
}

void TemplatePositions::Seat(const RoomUser& member) {
    QPointer<GameItem>& card = m_cards[member.IdInRoom];
    if (card) {
        card->Update(member);
        return;
    }
    QQmlComponent* source = Stage::Current().Template(CardTemplate);
    card = componentOf<GameItem>(PreparedPlayerCardPool::InstantiateOrTake(source, Anchor(member.IdInRoom)));
    if (card)
        card->BindUI(member.IdInRoom, member);
}

void TemplatePositions::RemoveItem(int seat) {
    if (const GameItem* card = CardAt(seat))
        destroy(card->element());
}

void TemplatePositions::Clear() {
    for (int seat = 0; seat < Seats::Count; ++seat)
        RemoveItem(seat);
}

void TemplatePositions::callOnEnableMeToAll() {
    for (GameItem* card : m_cards)
        if (card)
            card->OnEnableMe();
}

} // namespace Dravelin
