#pragma once

namespace Dravelin {

struct RoomUser;

/// The rest of the client's way to the client profile exchange of the current links.
namespace ClientProfileBridge {
/// Attaches the profile of that seat and user name, when the current room has client profiles.
void PrepareUser(RoomUser& user);
/// When the clan differs from the signed-in account's, has the servers read it again, now or at the next login.
void NotifyClanSnapshot(int clanId);

/// A clan change of the signed-in account that no server has answered yet.
bool IsClanChangePending();
void ClearPendingClanChange();
} // namespace ClientProfileBridge

} // namespace Dravelin
