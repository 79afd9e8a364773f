#include "account/MemoryOwnershipView.h"

#include "account/ShopCatalogPolicy.h"
#include "core/Json.h"

namespace Dravelin {

bool MemoryOwnershipView::IsOwnershipComplete(std::optional<int> group) const {
    return IsCurrent() && (!group || ShopCatalogPolicy::IsSupportedGroup(*group));
}

OwnershipKnowledge MemoryOwnershipView::OwnershipOf(int group, int item) const {
    if (!IsOwnershipComplete(group))
        return OwnershipKnowledge::Unknown;
    return m_items->Find(group, item) ? OwnershipKnowledge::Owned : OwnershipKnowledge::NotOwned;
}

ActivationKnowledge MemoryOwnershipView::ActivationOf(int group, int item) const {
    if (!IsActiveComplete(group))
        return ActivationKnowledge::Unknown;
    const MemoryCustomizationItem* owned = m_items->Find(group, item);
    return owned && owned->IsActive ? ActivationKnowledge::Active : ActivationKnowledge::Inactive;
}

QList<int> MemoryOwnershipView::ActiveItems(int group) const {
    return IsActiveComplete(group) ? m_items->ActiveIn(group) : QList<int>();
}

MemoryCustomizationItem MemoryOwnershipView::Item(int index) const {
    if (index < 0 || index >= Count())
        throw std::out_of_range("index");
    return m_items->All()[index];
}

QString MemoryOwnershipView::ToLegacyJson() const {
    if (!IsOwnershipComplete())
        throw std::logic_error("Legacy customization JSON requires complete ownership and active-item data.");
    Json list = Json::array();
    for (const MemoryCustomizationItem& item : m_items->All())
        list.push_back(
            {{"idGroup", item.GroupId}, {"idItem", item.ItemId}, {"isBuy", true}, {"isActive", item.IsActive}});
    return QString::fromUtf8(WriteJson(list));
}

bool EmojiAccess::CanSend(const MemoryOwnershipView& view, int item) {
    return item >= 0 && view.ActivationOf(CustomizationGroup::Emoji, item) == ActivationKnowledge::Active;
}

} // namespace Dravelin
