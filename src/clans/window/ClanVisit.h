#pragma once

#include "clans/client/ClanContext.h"
#include "core/Scope.h"

namespace Dravelin::Clans {

/// A clan that the window shows, and the account that looks at it.
struct ClanVisit {
    ClanContext Account;
    int ClanId;
    /// Over as soon as another clan is opened, the window is hidden or the account has signed out.
    Scope View;
};

} // namespace Dravelin::Clans
