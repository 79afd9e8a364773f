#pragma once

#include <QHash>

#include <atomic>
#include <vector>

namespace Dravelin {

struct MemoryCustomizationItem {
    int GroupId = 0;
    int ItemId = 0;
    bool IsActive = false;
};

/// All that one account owned at one reading. It is filled once and then only read, by views, until the coordinator
/// revokes it.
class OwnedItems {
public:
    /// An item that is there already stays as it is.
    void Add(const MemoryCustomizationItem& item);

    const std::vector<MemoryCustomizationItem>& All() const { return m_items; }
    const MemoryCustomizationItem* Find(int group, int item) const;
    QList<int> ActiveIn(int group) const { return m_activeByGroup.value(group); }

    bool IsRevoked() const { return m_revoked; }
    void Revoke() { m_revoked = true; }

private:
    std::vector<MemoryCustomizationItem> m_items;
    QHash<quint64, quint32> m_positions;
    QHash<int, QList<int>> m_activeByGroup;
    std::atomic<bool> m_revoked = false;
};

} // namespace Dravelin
