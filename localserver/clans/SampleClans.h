#pragma once

#include "localserver/clans/ClanEntry.h"
#include "protocol/records/LoginData.h"

namespace Dravelin::Local {

/// The clans that are there from the start: one that the player has founded, with more than a page of every list, and
/// those of the leaderboard. Raises `lastId` above every id in them.
QList<ClanEntry> SampleClans(const LoginData& founder, int& lastId);

} // namespace Dravelin::Local
