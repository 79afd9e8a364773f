#include "table/cards/RoomIdentityBadge.h"

#include "ui/SerializableColor.h"
#include "ui/text/InteractionText.h"

namespace Dravelin {

namespace {
QColor GroupColour(const QString& json, QColor colour) {
    if (const auto given = ParseRecord<SerializableColor>(json))
        colour = given->ToColor();
    colour.setAlphaF(0.85f);
    return colour;
}
} // namespace

void RoomIdentityBadge::Refresh(LobbyItem& card) {
    m_card = &card;
    m_titles.clear();
    const auto access = card.AccessTitle();
    if (access)
        m_titles << *access;
    if (const auto& member = card.usr) {
        if (member->ClientProfile && !member->ClientProfile->AdminGiftName.isEmpty())
            m_titles.append(
                {InteractionText::Plain(member->ClientProfile->AdminGiftName), access ? access->colour : card.color1});
        if (!member->GroupName.isEmpty())
            m_titles.append({InteractionText::Plain(member->GroupName), GroupColour(member->GroupColor, card.color1)});
    }
    ShowTitle(0);
}

void RoomIdentityBadge::ShowTitle(qsizetype index) {
    m_nextTitle.Stop();
    if (!m_card)
        return;
    m_card->ShowTag(m_titles.isEmpty() ? std::nullopt : std::optional(m_titles[index]));
    if (m_titles.size() > 1)
        m_nextTitle.Start(SecondsPerTitle, [this, index] { ShowTitle((index + 1) % m_titles.size()); });
}

} // namespace Dravelin
