#pragma once

#include "services/hub/AccountContext.h"
#include "social/profile/collections/ProfileAppearanceSync.h"
#include "social/profile/collections/ProfileCollectionsClient.h"

namespace Dravelin::ProfileCollections {

/// What became of putting an own item on or off.
struct ProfileCollectionChange {
    /// The server has made the change.
    bool Succeeded = false;
    /// What the server has now is known.
    bool Ready = false;
    /// The own avatar, when it was read again.
    std::optional<int> Avatar;
};

struct ProfileCollectionsContext : AccountContext {
    explicit ProfileCollectionsContext(const AccountContext& account)
        : AccountContext(account), Client(account.Backend()) {}
    static auto ReadCurrent() { return ReadFor<ProfileCollectionsContext>(EndpointId::Main); }

    static bool SupportsActivation(int group, int item);

    bool CanMutate() const;
    /// Loads the account's items where that has not been done yet, and repairs an avatar that is still uncertain.
    /// `Ready` tells whether both are known now.
    Task<ProfileCollectionChange> EnsureOwnReady() const;
    /// Marks the account's own rows as its items are, whatever the page said. False when they are not known.
    bool ApplyOwnActive(QList<ProfileCollectionItem>& rows) const;
    Task<ProfileCollectionChange> Activate(int group, int item, bool active) const;

    ProfileCollectionsClient Client;
};

} // namespace Dravelin::ProfileCollections
