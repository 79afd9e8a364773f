#pragma once

#include "engine/scene/Component.h"
#include "protocol/rooms/GameKinds.h"

#include <array>

namespace Dravelin {

class GameItem;
struct RoomUser;

/// One table of a room screen: the places where chairs and cards go, and the cards that stand there. The lobby page
/// and the game page each have one, in their TableView.
class TemplatePositions : public Component {
    Q_OBJECT
    /// The game's table rather than the lobby's.
    SETTING(bool, game, false)
    /// The parent of the anchors, which are made from `templateAnchor`.
    ELEMENT(anchorHolder)
    TEMPLATE(templateAnchor)
    TEMPLATE(templateChair)
    /// The parents of the chairs, by SeatRow.
    ELEMENTS(rows)
    ELEMENT(imgDay)
    ELEMENT(imgNight)
    ELEMENT(speakingSpot)
    SHOWN_VALUE(bool, night, false)

public:
    /// The template of the cards, which the card pool prepares.
    static inline const QString CardTemplate = QStringLiteral("Table/cards/GameCard");

    /// The anchors by seat id. A card is its anchor's child, and at home at x = y = 0.
    QList<QQuickItem*> positions;

    QQuickItem* Anchor(int seat) const { return positions.value(seat); }
    GameItem* CardAt(int seat) const;
    /// One more than the largest player's seat that has a card.
    int PlayerSpan() const;

    /// Gives each member of the room from `firstSeat` up a card and takes the other cards there away. A member who
    /// stays on the seat keeps the card and what it shows.
    void ShowMembers(int firstSeat = 0);
    void RemoveItem(int seat);
    void Clear();
    void callOnEnableMeToAll();
    void SetNight(bool isNight) { Publish(night, isNight); }

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override { OnShown(); }

private:
    void Seat(const RoomUser& member);

    std::array<QPointer<GameItem>, Seats::Count> m_cards;
};

} // namespace Dravelin
