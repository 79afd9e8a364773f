#pragma once

#include "localserver/results/GameReport.h"

namespace Dravelin::Local {

struct Account;

/// Made-up games that the account has played, oldest first: more than a page of them, with a few that it moderated and
/// one with prizes.
QList<GameReport> PastGames(const Account& account);

} // namespace Dravelin::Local
