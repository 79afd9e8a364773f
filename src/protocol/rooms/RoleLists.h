#pragma once

#include <QList>

namespace Dravelin {

/// The roles that a game of so many players is dealt, one for each seat; empty when no game has that many. This form
/// tells only Mozakere and PedarKhanande from the other scenarios.
QList<int> makeRoleListbyUserCount(int userCount, int SenarioIndex);

/// The roles that a game of so many players is dealt, by the rules of every scenario. Some are played by one number of
/// players only.
QList<int> makeScenarioRoleList(int userCount, int SenarioIndex);

} // namespace Dravelin
