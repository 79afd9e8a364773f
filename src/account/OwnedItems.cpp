#include "account/OwnedItems.h"

namespace Dravelin {

namespace {

quint64 KeyOf(int group, int item) {
    return quint64(quint32(group)) << 32 | quint32(item);
}

} // namespace

void OwnedItems::Add(const MemoryCustomizationItem& item) {
    if (Find(item.GroupId, item.ItemId))
        return;
    m_positions.insert(KeyOf(item.GroupId, item.ItemId), quint32(m_items.size()));
    m_items.push_back(item);
    if (item.IsActive)
        m_activeByGroup[item.GroupId] += item.ItemId;
}

const MemoryCustomizationItem* OwnedItems::Find(int group, int item) const {
    const auto position = m_positions.constFind(KeyOf(group, item));
    return position == m_positions.cend() ? nullptr : &m_items[*position];
}

} // namespace Dravelin
