#pragma once

#include "protocol/records/Clan.h"
#include "protocol/records/LoginData.h"

#include <QColor>

namespace Dravelin::Clans {

enum JoinType { Open, Closed, ByRequest };

inline constexpr auto UnapprovedName = "نام تایید نشده";

bool HasApprovedName(const Clan& clan);
QString MemberCountText(const Clan& clan);
/// Invalid when the clan has none.
QColor ClanColour(const Clan& clan);

QString JoinTypeText(const Clan& clan);
/// What the clan demands of those who ask to join it. A value below 1 demands nothing.
ClanJoinFilters JoinFiltersOf(const Clan& clan);
QString JoinFiltersText(const Clan& clan);
/// Whoever meets one demand may ask. They hold only for a clan that is joined by request.
bool MeetsJoinFilters(const Clan& clan, const LoginData& account);

} // namespace Dravelin::Clans
