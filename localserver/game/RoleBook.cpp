#include "localserver/game/RoleBook.h"

#include "protocol/rooms/GameKinds.h"
#include "protocol/rooms/RoleLists.h"
#include "protocol/rooms/ServerTables.h"

namespace Dravelin::Local::RoleBook {
namespace {

using namespace GameMode;
using enum MessageGameType;
using enum Effect;

constexpr int Loner = 10;
constexpr int SherlookBomber = 14;
constexpr bool Once = true;

struct Entry {
    QList<int> scenarios;
    int role;
    Power power;
};

const QList<int> Classic{Takavar, Mozakere, Bazpors, Zudiac, Masson};
const QList<int> Family{PedarKhanande, Jack, Sherlook};

const Entry Entries[] = {
    {Classic, 2, {QueryKaragah, Inquire}},
    {Classic + Family, 4, {RescuePezeshk, Rescue}},
    {{Takavar}, 1, {FireTakavar, ShootWithCare, Once}},
    {{Takavar, Masson}, 3, {GuardNegahban, Rescue}},
    {{Takavar}, 5, {GrantGunReal, Arm, Once}},
    {{Takavar}, 5, {GrantGunFake, Arm}},
    {{Takavar, Bazpors, Masson}, 6, {Natoii, Guess, Once}},
    {{Takavar}, 7, {HostageGerugangir, Block}},
    {{Mozakere}, 1, {QueryKhabarnegar, Inquire}},
    {{Mozakere, Masson}, 5, {FireTakTirAndaz, ShootWithCare, Once}},
    {{Mozakere}, 7, {NegotitateMozakerekonande, Block}},
    {{Bazpors}, 1, {ReaserchMohamghegh, Inquire}},
    {{Bazpors}, 5, {InquestBazpors, Inquire}},
    {{Bazpors}, 7, {NegativeShayad, Block}},
    {Family, 1, {NostradamoosSelect, Inquire}},
    {Family, 2, {JurnalistReport, Inquire}},
    {Family, 3, {ConstantinLivePlayer, Revive, Once}},
    {Family, 5, {FireHerfei, ShootWithCare, Once}},
    {Family, 6, {NegotitateMozakerekonande, Block}},
    {Family, 7, {DisableMatador, Block}},
    {{Jack}, Loner, {MagicJack, Shoot}},
    {{Zudiac}, 1, {GuardNegahban, Rescue}},
    {{Zudiac}, 3, {WakeUpOcean, Inquire}},
    {{Zudiac}, 5, {FireHerfei, ShootWithCare, Once}},
    {{Zudiac}, 6, {GrantGunReal, Arm, Once}},
    {{Zudiac}, 6, {GrantGunFake, Arm}},
    {{Zudiac}, 7, {DisableShobadeBaz, Block}},
    {{Zudiac}, 9, {PlantBombGozar, Shoot, Once}},
    {{Zudiac}, Loner, {FireZudiac, Shoot}},
    {{Sherlook}, Loner, {NatoiiSherlook, Guess}},
    {{Sherlook}, 11, {GrantGunReal, Arm, Once}},
    {{Sherlook}, 11, {GrantGunFake, Arm}},
    {{Sherlook}, 12, {GuardNegahban, Rescue}},
    {{Sherlook}, SherlookBomber, {PlantBombGozar, Shoot, Once}},
};

} // namespace

int SeatCountOf(int scenario) {
    return scenario == Jack ? 11 : scenario == Sherlook ? 16 : 12;
}

QList<int> RolesFor(int scenario, int playerCount) {
    if (const QList<int> roles = makeScenarioRoleList(playerCount, scenario); !roles.isEmpty())
        return roles;
    // A scenario made for one table size, at a table of another.
    QList<int> roles = makeScenarioRoleList(SeatCountOf(scenario), scenario);
    while (roles.size() > playerCount)
        roles.removeAt(roles.last() > Loner ? roles.size() - 1 : 0);
    return QList<int>(playerCount - roles.size(), PlainCitizen) + roles;
}

Team TeamOf(int scenario, int role) {
    if (ServerTables::SideOf(scenario, role) == RoleSide::Deraz || (scenario == Sherlook && role == SherlookBomber))
        return Team::Deraz;
    // Only these three have a win of their own; the other independents play with the city.
    const bool hasLoner = scenario == Jack || scenario == Zudiac || scenario == Sherlook;
    return hasLoner && role == Loner ? Team::Alone : Team::City;
}

QList<Power> PowersOf(int scenario, int role) {
    QList<Power> powers;
    for (const Entry& entry : Entries) {
        if (entry.role == role && entry.scenarios.contains(scenario))
            powers.append(entry.power);
    }
    return powers;
}

bool IsArmoured(int scenario, int role) {
    return ((scenario == Mozakere || scenario == Bazpors) && role == 3) || (scenario == Sherlook && role == 13);
}

int WinnerId(int scenario, Team team) {
    if (team == Team::Alone)
        return scenario == Jack ? 2 : scenario == Zudiac ? 3 : 4;
    return team == Team::Deraz ? 1 : 0;
}

} // namespace Dravelin::Local::RoleBook
