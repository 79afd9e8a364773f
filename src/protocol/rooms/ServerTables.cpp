#include "protocol/rooms/ServerTables.h"

#include "protocol/rooms/GameKinds.h"

#include <array>

namespace Dravelin {
namespace {

const QList<int> tableDeraz{6, 7, 8, 9};
const QList<int> tableDerazMozakere{6, 7, 8};
const QList<int> tableDerazZudiac{7, 8, 9};
const QList<int> tableDerazFact{6};

const QList<int> tableCity{0, 1, 2, 3, 4, 5};
const QList<int> tableCityJack{0, 2, 3, 4, 5};
const QList<int> tableCityPedarkhande{0, 2, 3, 4, 5};
const QList<int> tableCityZudiac{0, 1, 2, 3, 4, 5, 6};
const QList<int> tableCityFact{0};

const QList<int> tableMostaghelBazporsTakavr{10, 11};
const QList<int> tableMostaghelMozakere{9, 10};
const QList<int> tableMostaghelpedarkhande{1};
const QList<int> tableMostaghelJack{10};
const QList<int> tableMostaghelZudiac{10};
const QList<int> tableMostaghelFact;

constexpr int UnreachableVotes = 10;

} // namespace

const QList<int>& ServerTables::GetCityRoleId(int senario) {
    switch (senario) {
    case GameMode::PedarKhanande: return tableCityPedarkhande;
    case GameMode::Jack:
    case GameMode::Sherlook: return tableCityJack;
    case GameMode::Zudiac: return tableCityZudiac;
    case GameMode::Fact: return tableCityFact;
    default: return tableCity;
    }
}

const QList<int>& ServerTables::GetDerazRoleId(int senario) {
    switch (senario) {
    case GameMode::Mozakere: return tableDerazMozakere;
    case GameMode::Zudiac: return tableDerazZudiac;
    case GameMode::Fact: return tableDerazFact;
    default: return tableDeraz;
    }
}

const QList<int>& ServerTables::GetMostaghelRoleId(int senario) {
    switch (senario) {
    case GameMode::Takavar:
    case GameMode::Fact: return tableMostaghelFact;
    case GameMode::Mozakere: return tableMostaghelMozakere;
    case GameMode::PedarKhanande: return tableMostaghelpedarkhande;
    case GameMode::Jack:
    case GameMode::Sherlook: return tableMostaghelJack;
    case GameMode::Zudiac: return tableMostaghelZudiac;
    default: return tableMostaghelBazporsTakavr;
    }
}

RoleSide ServerTables::SideOf(int senario, int roleId) {
    if (GetCityRoleId(senario).contains(roleId))
        return RoleSide::City;
    if (GetDerazRoleId(senario).contains(roleId))
        return RoleSide::Deraz;
    return GetMostaghelRoleId(senario).contains(roleId) ? RoleSide::Mostaghel : RoleSide::None;
}

int Tables::MinVoteForDefence(int alivePlayerCount) {
    constexpr int fewest = 4;
    static constexpr std::array votes{2, 2, 3, 3, 4, 4, 4, 5, 5, 6, 6, 7, 7};
    if (alivePlayerCount < fewest || alivePlayerCount > Seats::PlayerCount)
        return UnreachableVotes;
    return votes[alivePlayerCount - fewest];
}

int Tables::MinVoteForDead(int alivePlayerCount) {
    if (alivePlayerCount < 3 || alivePlayerCount > Seats::PlayerCount)
        return UnreachableVotes;
    return (alivePlayerCount + 1) / 2;
}

} // namespace Dravelin
