#pragma once

#include "localserver/results/GameReport.h"

namespace Dravelin::Local {

/// What a room tells of its game's result before the backend has a report of it: the scoreboard and the reader's own
/// score, whose lines go on over further pages.
Json LocalResultPage(const GameReport& report, const QUuid& competition, int reader, int page);

} // namespace Dravelin::Local
