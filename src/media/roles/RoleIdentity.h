#pragma once

namespace Dravelin {

/// A role's number has a meaning only within its scenario, and classic and newer scenarios are numbered apart.
struct RoleIdentity {
    bool modern = false;
    int scenario = -1;
    int role = -1;

    bool operator==(const RoleIdentity&) const = default;
};

} // namespace Dravelin
