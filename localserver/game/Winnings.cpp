#include "localserver/game/Winnings.h"

#include "localserver/accounts/AccountStore.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

using RoleBook::Team;

constexpr int CupsForAWin = 20;
constexpr int CupsForPlaying = 2;
constexpr int GemsForAWin = 5;

/// What the results call an ability.
QString NameOf(MessageGameType ability) {
    switch (ability) {
        using enum MessageGameType;
    case FireDeraz: return "DerazShot";
    case FireTakTirAndaz: return "SniperShot";
    case FireTakavar: return "CommandoShot";
    case FireHerfei: return "ProfessionalShot";
    case FireZudiac: return "ZodiacShot";
    case FireRoozReal: return "FireRealGun";
    case FireRoozFake: return "FireFakeGun";
    case GrantGunReal: return "GiveRealGun";
    case GrantGunFake: return "GiveFakeGun";
    case QueryKaragah: return "DetectiveQuery";
    case QueryKhabarnegar: return "ReporterQuery";
    case ReaserchMohamghegh: return "Research";
    case InquestBazpors: return "Inquest";
    case JurnalistReport: return "Report";
    case NostradamoosSelect: return "Foresight";
    case RescuePezeshk: return "Heal";
    case GuardNegahban: return "Guard";
    case ConstantinLivePlayer: return "Revive";
    case HostageGerugangir: return "TakeHostage";
    case NegotitateMozakerekonande: return "Negotiate";
    case Natoii: return "Nato";
    case NatoiiSherlook: return "GuessRole";
    case PlantBombGozar: return "PlantBomb";
    case MagicJack: return "Curse";
    default: return "Disable";
    }
}

Award AwardOf(const Player& player, bool hasWon) {
    Award award{.roomIdNumber = player.seat,
                .RoleID = player.role,
                .countGem = hasWon ? GemsForAWin : 0,
                .countKey = hasWon ? 1 : 0,
                .countCup = hasWon ? CupsForAWin : CupsForPlaying,
                .FanDeraz = player.IsDeraz()};
    for (const WorkDetail& work : player.works)
        award.countCup += work.Succeed ? Award::AwardFactor(work.action) : 0;
    return award;
}

void Credit(LoginData& profile, const Award& award, Team team, bool hasWon) {
    profile.Gem += award.countGem;
    profile.Key += award.countKey;
    profile.Cup += award.countCup;
    ++(hasWon ? profile.Win : profile.Loose);
    switch (team) {
    case Team::City: ++(hasWon ? profile.WinCity : profile.LooseCity); break;
    case Team::Deraz: ++(hasWon ? profile.WinDeraz : profile.LooseDeraz); break;
    case Team::Alone: ++(hasWon ? profile.WinMostaghel : profile.LooseMostaghel); break;
    }
}

} // namespace

QList<Award> PayOut(Room& room, Cast& cast, Team winner) {
    QList<Award> awards;
    QMap<int, int> sides;
    for (const Player* player : cast.All()) {
        const bool hasWon = player->team == winner;
        awards.append(AwardOf(*player, hasWon));
        if (const Room::Member* member = room.MemberAt(player->seat); member && member->account)
            Credit(member->account->profile, awards.last(), player->team, hasWon);
        sides[player->seat] = int(player->team);
        for (const WorkDetail& work : player->works) {
            if (work.Succeed)
                emit room.done({GameDeed::Kind::Ability, player->seat, work.targetId, NameOf(work.action)});
        }
    }
    emit room.decided(int(winner), sides);
    room.Servers().Accounts().Save();
    return awards;
}

} // namespace Dravelin::Local
