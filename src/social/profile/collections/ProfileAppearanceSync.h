#pragma once

#include "services/hub/AccountContext.h"

namespace Dravelin::ProfileCollections {

/// Brings the avatar and the gems of the account's record in line with the server after the player has changed the
/// avatar. Until that has succeeded, also over several panels, no further item is changed. Main thread only.
class ProfileAppearanceSync : public std::enable_shared_from_this<ProfileAppearanceSync> {
public:
    /// One for each session.
    static std::shared_ptr<ProfileAppearanceSync> Of(const SessionPtr& session);

    /// What the server has is not known yet.
    bool Pending() const { return m_avatar.has_value(); }
    /// The player has put on, or may have put on, this avatar.
    void Suspect(int avatar);
    /// Reads and applies what the server has, and gives its avatar; none when that fails or nothing is pending.
    Task<std::optional<int>> RepairAsync(AccountContext account);

private:
    std::optional<int> m_avatar;
    /// Moves on with every change, so that an earlier answer is dropped.
    quint64 m_revision = 0;
};

} // namespace Dravelin::ProfileCollections
