#pragma once

#include "account/OwnedItems.h"

#include <memory>
#include <optional>

namespace Dravelin {

enum class OwnershipKnowledge { Unknown = 0, Owned = 1, NotOwned = 2 };
enum class ActivationKnowledge { Unknown = 0, Inactive = 1, Active = 2 };

/// Reads the owned and active items of a session; cheap to copy. When the session ends or an item is changed, the view
/// stops being current and knows nothing any more: read a new one.
class MemoryOwnershipView {
public:
    MemoryOwnershipView() = default;
    explicit MemoryOwnershipView(std::shared_ptr<const OwnedItems> items) : m_items(std::move(items)) {}

    bool IsCurrent() const { return m_items && !m_items->IsRevoked(); }
    void Dispose() { m_items.reset(); }

    /// Without a group, for all groups.
    bool IsOwnershipComplete(std::optional<int> group = {}) const;
    /// Ownership and activation are read together, so they are known together.
    bool IsActiveComplete(std::optional<int> group = {}) const { return IsOwnershipComplete(group); }

    OwnershipKnowledge OwnershipOf(int group, int item) const;
    /// What is not known is not owned.
    bool Owns(int group, int item) const { return OwnershipOf(group, item) == OwnershipKnowledge::Owned; }
    ActivationKnowledge ActivationOf(int group, int item) const;
    QList<int> ActiveItems(int group) const;

    int Count() const { return IsCurrent() ? int(m_items->All().size()) : 0; }
    /// Throws for an index that is not below `Count`.
    MemoryCustomizationItem Item(int index) const;

    /// The list as the older shop reads it. Throws unless everything is known.
    QString ToLegacyJson() const;

private:
    std::shared_ptr<const OwnedItems> m_items;
};

namespace EmojiAccess {
/// Only an emoji that is known to be owned and switched on may be sent.
bool CanSend(const MemoryOwnershipView& view, int item);
} // namespace EmojiAccess

} // namespace Dravelin
