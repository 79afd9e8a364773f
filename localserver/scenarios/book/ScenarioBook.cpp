#include "localserver/scenarios/book/ScenarioBook.h"

#include "protocol/rooms/GameKinds.h"
#include "protocol/rooms/RoleLists.h"
#include "scenarios/settings/ScenarioCreationTimingDraft.h"

namespace Dravelin::Local::ScenarioBook {
namespace {

using namespace NewScenariosClient;

constexpr auto City = "City";
constexpr auto Deraz = "Deraz";
constexpr auto Independent = "Independent";
/// Takes a side in the course of the game.
constexpr auto Pending = "Pending";

struct Sketch {
    const char* key;
    const char* name;
    int fewestPlayers;
    int mostPlayers;
    /// The ability whose uses are a setting.
    const char* limit;
    int uses;
};

/// From `GameMode::FirstNewer`.
constexpr Sketch Newer[] = {
    {"hanibal", "هانیبال", 10, 12, "limits.heroArmor", 1},
    {"motekhases", "متخصص", 10, 12, "limits.rangerShots", 2},
    {"kapo", "کاپو", 10, 13, "limits.poisonUses", 1},
    {"jarah", "جراح", 10, 12, "limits.surgeonGifts", 2},
    {"dentist", "دنتیست", 10, 12, "limits.sniperShots", 2},
    {"darbar", "دربار", 11, 13, "limits.conceal", 2},
    {"faramason", "فراماسون", 11, 14, "limits.linkCapacity", 3},
    {"namayande", "نماینده", 10, 12, "limits.lawyer", 1},
    {"shahname", "شاهنامه", 12, 15, "limits.simorghFeathers", 2},
    {"elclasico", "الکلاسیکو", 12, 16, "limits.purchases", 1},
    {"zive", "زیو", 10, 12, "limits.tradeUses", 1},
};
static_assert(std::size(Newer) == GameMode::LastNewer - GameMode::FirstNewer + 1);

struct Role {
    int scenario;
    const char* key;
    const char* name;
    const char* side;
};

/// Their ids count from 1 in each scenario, after the plain citizens.
constexpr Role Roles[] = {
    {8, "Hanibal", "هانیبال", Deraz},
    {8, "Shadow", "سایه", Deraz},
    {8, "Fan", "طرفدار", Pending},
    {8, "Doctor", "پزشک", City},
    {8, "Detective", "کارآگاه", City},
    {8, "Architect", "معمار", City},
    {8, "Avenger", "انتقام‌جو", City},
    {8, "Hero", "قهرمان", City},
    {8, "Boss", "رئیس دراز", Deraz},
    {9, "Specialist", "متخصص", City},
    {9, "Officer", "آفیسر", City},
    {9, "Ranger", "رنجر", City},
    {9, "Knight", "شوالیه", City},
    {9, "GodFather", "گادفادر", Deraz},
    {9, "Shadow", "سایه", Deraz},
    {9, "Lobbyist", "لابی‌گر", Deraz},
    {10, "Herbalist", "عطار", City},
    {10, "Armorer", "زره‌ساز", City},
    {10, "Detective", "کارآگاه", City},
    {10, "Headman", "کدخدا", City},
    {10, "Heir", "وارث", City},
    {10, "Kapo", "کاپو", Deraz},
    {10, "Executioner", "جلاد", Deraz},
    {10, "Witch", "جادوگر", Deraz},
    {11, "Healer", "هیلر", City},
    {11, "Commissioner", "کمیسر", City},
    {11, "Guard", "نگهبان", City},
    {11, "Seer", "پیشگو", City},
    {11, "Surgeon", "جراح", Deraz},
    {11, "Assistant", "دستیار", Deraz},
    {11, "Manson", "مانسون", Deraz},
    {11, "Psycho", "سایکو", Independent},
    {11, "Taylor", "تیلور", City},
    {12, "Doctor", "پزشک", City},
    {12, "Detective", "کارآگاه", City},
    {12, "Guardian", "محافظ", City},
    {12, "Sniper", "اسنایپر", City},
    {12, "Gunsmith", "گاناسمیت", City},
    {12, "Dentist", "دنتیست", Deraz},
    {12, "Dexter", "دکستر", Deraz},
    {12, "Churchill", "چرچیل", Deraz},
    {13, "Physician", "طبیب", City},
    {13, "Inspector", "مفتش", City},
    {13, "Watchman", "کشیک", City},
    {13, "Elder", "ریش‌سفید", City},
    {13, "Sultan", "سلطان", Deraz},
    {13, "Vizier", "وزیر", Deraz},
    {13, "Saboteur", "خرابکار", Deraz},
    {14, "Freemason", "فراماسون", City},
    {14, "Doctor", "پزشک", City},
    {14, "Detective", "کارآگاه", City},
    {14, "Priest", "کشیش", City},
    {14, "Cowboy", "کابوی", City},
    {14, "Sniper", "اسنایپر", City},
    {14, "Gunner", "تفنگدار", City},
    {14, "Boss", "رئیس دراز", Deraz},
    {14, "Natasha", "ناتاشا", Deraz},
    {14, "Terrorist", "تروریست", Deraz},
    {15, "Doctor", "دکتر", City},
    {15, "Guide", "راهنما", City},
    {15, "Soldier", "سرباز", City},
    {15, "Guardian", "محافظ", City},
    {15, "Lawyer", "وکیل", City},
    {15, "Rebel", "یاغی", Deraz},
    {15, "Hacker", "هکر", Deraz},
    {15, "Nato", "ناتو", Deraz},
    {16, "Rostam", "رستم", City},
    {16, "Arash", "آرش", City},
    {16, "Simorgh", "سیمرغ", City},
    {16, "Mobad", "موبد", City},
    {16, "Ahriman", "اهریمن", Deraz},
    {16, "Boof", "بوف", Deraz},
    {16, "Shadow", "سایه", Deraz},
    {17, "Brigitte", "بریجیت", City},
    {17, "Charlie", "چارلی", City},
    {17, "Moreno", "مورنو", City},
    {17, "Pablo", "پابلو", Deraz},
    {17, "General", "ژنرال", City},
    {17, "Officer", "افسر", City},
    {17, "Blanco", "بلانکو", Deraz},
    {17, "Juan", "خوآن", Deraz},
    {17, "Churchill", "چرچیل", Independent},
    {18, "Zive", "زیو", City},
    {18, "Doctor", "پزشک", City},
    {18, "Liaison", "رابط", City},
    {18, "Angel", "فرشته", City},
    {18, "Devil", "شیطان", Deraz},
    {18, "Boss", "رئیس دراز", Deraz},
    {18, "Trader", "سوداگر", Deraz},
    {18, "Hercules", "هرکول", City},
};

constexpr const char* Classic[GameMode::FirstNewer] = {
    "تفنگدار", "مذاکره", "بازپرس", "پدرخوانده", "جک", "قاتل حرفه‌ای", "فکت", "شرلوک"};

constexpr int FewestClassicPlayers = 8;
constexpr bool Editable = true;

Scenario WithClocks(int id, QString name) {
    Scenario scenario{.ScenarioId = id, .DisplayName = std::move(name), .ImageId = id, .Version = "1"};
    scenario.RoomSettings.emplace();
    scenario.RoomRules.emplace();
    for (const auto& [key, value] : ScenarioCreationTimingDraft::Clocks)
        scenario.RoomSettings->insert(QString::fromUtf16(key), {TalkTime().*value, 1'000, 300'000, Editable});
    return scenario;
}

Scenario FromSketch(int id, const Sketch& sketch) {
    Scenario scenario = WithClocks(id, sketch.name);
    scenario.Key = sketch.key;
    for (int players = sketch.fewestPlayers; players <= sketch.mostPlayers; ++players)
        scenario.PlayerCounts.append(players);
    scenario.Roles = {{0, "Citizen", "شهروند ساده", City}};
    for (const Role& role : Roles) {
        if (role.scenario == id)
            scenario.Roles->append({int(scenario.Roles->size()), role.key, role.name, role.side});
    }
    scenario.RoomSettings->insert(sketch.limit, {sketch.uses, 0, 5, Editable});
    scenario.RoomSettings->insert("limits.inquiry", {2, 0, 4, Editable});
    scenario.RoomSettings->insert("voting.reportPercent", {60, 50, 100, !Editable});
    scenario.RoomRules->insert("rules.defenceGuests", {true, Editable});
    scenario.RoomRules->insert("rules.playerReports", {true, Editable});
    return scenario;
}

QList<Scenario> All() {
    QList<Scenario> all;
    for (const char* name : Classic) {
        Scenario scenario = WithClocks(int(all.size()), name);
        for (int players = FewestClassicPlayers; players <= Seats::PlayerCount; ++players) {
            if (!makeScenarioRoleList(players, scenario.ScenarioId).isEmpty())
                scenario.PlayerCounts.append(players);
        }
        all.append(scenario);
    }
    for (const Sketch& sketch : Newer)
        all.append(FromSketch(int(all.size()), sketch));
    return all;
}

} // namespace

const Scenario& Of(int scenarioId) {
    static const QList<Scenario> all = All();
    return all.at(scenarioId);
}

} // namespace Dravelin::Local::ScenarioBook
