#pragma once

#include "account/MemoryOwnershipView.h"

namespace Dravelin {

class ISelfProfileAppearanceSource;

/// The room backgrounds that the account was known to own at one moment. What is not known is not owned.
class OwnedBackgrounds {
public:
    OwnedBackgrounds() = default;
    explicit OwnedBackgrounds(const ISelfProfileAppearanceSource& source);

    bool Contains(int id) const;

private:
    MemoryOwnershipView m_items;
};

} // namespace Dravelin
