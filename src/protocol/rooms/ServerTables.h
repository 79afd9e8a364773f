#pragma once

#include <QList>

namespace Dravelin {

enum class RoleSide { None, City, Deraz, Mostaghel };

/// Which side each role id of a classic scenario plays on. Mostaghel is the independent side.
class ServerTables {
public:
    static const QList<int>& GetCityRoleId(int senario);
    static const QList<int>& GetDerazRoleId(int senario);
    static const QList<int>& GetMostaghelRoleId(int senario);

    static RoleSide SideOf(int senario, int roleId);
};

/// The votes that the rules ask for; 10 for a number of living players that no game has.
namespace Tables {
int MinVoteForDefence(int alivePlayerCount);
int MinVoteForDead(int alivePlayerCount);
} // namespace Tables

} // namespace Dravelin
