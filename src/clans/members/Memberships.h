#pragma once

#include "protocol/records/Clan.h"

// What the older clan pages say and ask about members.

namespace Dravelin::Clans {

QString RankTitle(int rank);
/// Of the avatar in asset delivery. A number that cannot be read names none.
QString AvatarKey(const QString& number);
/// What the answer to a removal or to leaving means; empty for a code that the page says nothing about.
QString RemovalNotice(int code);

/// The signed-in player's row in the own clan; null without one, also for a clan that came without its members.
const tblClansMembers* OwnMembership();
/// The signed-in player may work on every clan.
bool IsClanStaff();

} // namespace Dravelin::Clans
