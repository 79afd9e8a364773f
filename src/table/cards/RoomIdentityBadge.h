#pragma once

#include "table/cards/LobbyItem.h"

namespace Dravelin {

/// Shows a member's titles in turn on the card's tag: account type, the managers' gift name and clan. The card adds it
/// to its own element.
class RoomIdentityBadge : public Component {
    Q_OBJECT

public:
    static constexpr double SecondsPerTitle = 5;

    void Refresh(LobbyItem& card);

private:
    void ShowTitle(qsizetype index);

    QPointer<LobbyItem> m_card;
    QList<LobbyItem::Title> m_titles;
    Timer m_nextTitle;
};

} // namespace Dravelin
