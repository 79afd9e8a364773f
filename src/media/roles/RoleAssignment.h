#pragma once

#include "media/roles/RoleIdentity.h"

#include <QString>

#include <functional>

namespace Dravelin {

/// A secret role that the player may see, for as long as `isCurrent` says so.
struct RoleAssignment {
    RoleIdentity identity;
    QString name;
    std::function<bool()> isCurrent;

    bool Holds() const { return isCurrent && isCurrent(); }
};

} // namespace Dravelin
