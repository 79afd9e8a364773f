/*
 * Serves the achievements of an account and pays out their rewards. Of works out the whole list
 * afresh from the profile's counters and the stored claims; nothing but the claims is kept. Claim
 * looks the wanted achievement up in that list, stores a receipt through Keep, adds the gems and
 * saves. The constructor must load the claims before it can tell whether the ready account still
 * needs its early ones.
 */
#include "localserver/achievements/AchievementService.h"

#include "core/Time.h"

namespace Dravelin::Local {

namespace {

/// Six achievements that the same counter reaches, one after the other.
struct Ladder {
    AchievementSeries series;
    const char* code;
    const char* task;
    // Names the profile field to read, so that one loop in Of serves all ladders.
    int LoginData::* counter;
    std::array<int, 6> goals;
    std::array<const char*, 6> titles;
};

// Shared by all ladders: the third step of any of them gives 100.
constexpr std::array<int, 6> Awards{20, 50, 100, 200, 500, 1000};

// The order fixes the ids, six to a ladder: Playing has 1 to 6, Hosting 7 to 12, Wins 13 to 18 and
// Vip 19 to 24. Stored claims refer to these ids, so a ladder put in between would hand old claims
// to other achievements.
const std::array Ladders{
    Ladder{AchievementSeries::Playing,
           "PLAYING",
           "%1 دقیقه بازی کنید",
           &LoginData::PlayTime,
           {60, 600, 1500, 5000, 15'000, 40'000},
           {"تازه‌وارد", "مهمان میز", "پای ثابت", "شب‌زنده‌دار", "کهنه‌کار",
            "افسانهٔ شهر"}},
    Ladder{AchievementSeries::Hosting,
           "HOSTING",
           "%1 دقیقه بازی بگردانید",
           &LoginData::PlayTimeGod,
           {30, 150, 600, 2000, 6000, 15'000},
           {"دستیار", "راوی", "گرداننده", "داور", "سرداور", "فرمانروای شب"}},
    Ladder{AchievementSeries::Wins,
           "WINS",
           "%1 بازی را ببرید",
           &LoginData::Win,
           {1, 10, 40, 100, 300, 1000},
           {"نخستین برد", "حریف جدی", "برنده", "قهرمان", "شکست‌ناپذیر", "استاد بزرگ"}},
    Ladder{AchievementSeries::Vip,
           "VIP",
           "%1 دوست را به بازی بیاورید",
           &LoginData::RefralCount,
           {1, 3, 6, 12, 25, 50},
           {"میزبان", "دوست‌یاب", "حلقهٔ یاران", "سفیر شهر", "چهرهٔ سرشناس", "کدخدا"}},
};

/// What the ready account has claimed before it first plays.
constexpr std::array<int, 5> ClaimedEarly{1, 2, 7, 13, 14};

Response Refused(const char* code) {
    return Response::FromJson({{"Code", code}}, 409);
}

struct ClaimOrder {
    int AchievementId = 0;
    RECORD(AchievementId)
};

} // namespace

AchievementService::AchievementService(Services& services) : m_services(services) {
    services.State().Keep("achievements", m_claims);
    const Account& ready = services.Accounts().Ready();
    // Only when nobody has claimed anything yet. The ready account starts with 2730 minutes
    // played, 165 hosted, 42 wins and 2 friends, which reaches ids 1 to 3, 7, 8, 13 to 15 and 19.
    // With the early claims taken, 3, 8, 15 and 19 are left to be claimed.
    if (m_claims.isEmpty())
        for (const PersonalAchievement& achievement : Of(ready))
            if (std::ranges::find(ClaimedEarly, achievement.Id) != ClaimedEarly.end())
                Keep(ready, achievement);

    services.Serve("GET", "achievements/mine",
                   [this](const Account& account, const Request&) { return Response::FromJson(ToJson(Of(account))); });
    services.Serve("POST", "achievements/claim", [this](Account& account, const Request& request) {
        const auto order = ParseRecord<ClaimOrder>(QString::fromUtf8(request.body));
        return order ? Claim(account, order->AchievementId) : Response::Status(400);
    });
}

QList<PersonalAchievement> AchievementService::Of(const Account& account) const {
    QList<PersonalAchievement> all;
    for (const Ladder& ladder : Ladders) {
        const int progress = account.profile.*ladder.counter;
        for (int step = 0; step < std::ssize(ladder.goals); ++step) {
            // The list has one entry for each step so far, so ids run on across the ladders from
            // 1.
            const int id = int(all.size()) + 1;
            const AchievementReceipt* claim = FindClaim(account, id);
            all.append({.Id = id,
                        .Code = QString("%1_%2").arg(ladder.code).arg(step + 1),
                        .Series = ladder.series,
                        .Stage = step + 1,
                        .Title = ladder.titles[step],
                        .Description = QString(ladder.task).arg(ladder.goals[step]),
                        .ImageCode = id - 1,
                        .Required = ladder.goals[step],
                        .Progress = progress,
                        .ClaimId = claim ? std::optional(claim->Id) : std::nullopt,
                        .ClaimedAt = claim ? std::optional(claim->ClaimedAt) : std::nullopt,
                        .CanClaim = !claim && progress >= ladder.goals[step],
                        .Rewards = {{.Type = AchievementReward::Diamond, .Amount = Awards[step], .Title = "الماس"}}});
        }
    }
    return all;
}

Response AchievementService::Claim(Account& account, int id) {
    const QList<PersonalAchievement> all = Of(account);
    const auto wanted = std::ranges::find(all, id, &PersonalAchievement::Id);
    if (wanted == all.end())
        return Response::Status(404);
    // Claiming again changes nothing and returns the first receipt, so a repeated request does not
    // pay twice.
    if (!wanted->Claimed()) {
        if (!wanted->CanClaim)
            return Refused("ACHIEVEMENT_THRESHOLD_NOT_REACHED");
        // The sum is made in 64 bits, so a balance near the limit of int is refused before it can
        // overflow.
        if (!std::in_range<int>(qint64(account.profile.Gem) + wanted->Diamonds()))
            return Refused("DIAMOND_BALANCE_LIMIT");
        Keep(account, *wanted);
        account.profile.Gem += wanted->Diamonds();
        ++account.profile.SyncVersion;
        // Receipt and gems go into one Save, so neither is kept without the other.
        m_services.State().Save();
    }
    // There is a receipt by now, either from before or from the Keep above.
    return Response::FromJson(ToJson(*FindClaim(account, id)));
}

// The pointer leads into m_claims, so do not hold it across a Keep, which may move the list.
const AchievementReceipt* AchievementService::FindClaim(const Account& account, int id) const {
    const auto found = std::ranges::find_if(m_claims, [&](const AchievementReceipt& claim) {
        return claim.UserId == account.profile.ID && claim.AchievementId == id;
    });
    return found == m_claims.end() ? nullptr : &*found;
}

void AchievementService::Keep(const Account& account, const PersonalAchievement& achievement) {
    // Numbering by size gives unique ids as long as claims are only ever added.
    m_claims.append({.Id = m_claims.size() + 1,
                     .UserId = account.profile.ID,
                     .AchievementId = achievement.Id,
                     .Progress = achievement.Progress,
                     .ClaimedAt = Time::UtcNow(),
                     .Rewards = achievement.Rewards});
}

} // namespace Dravelin::Local
