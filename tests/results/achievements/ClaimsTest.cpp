#include "app/startup/GameManager.h"
#include "localserver/achievements/AchievementService.h"
#include "results/achievements/HomeAchievementsController.h"
#include "services/legacy/MorvaneService.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Achievements {
namespace {

using Local::Fault;

constexpr auto Claims = "achievements/claim";
constexpr auto Lists = "achievements/mine";
constexpr auto Balance = "services/getBaseData";

/// The ready account may claim these from the start, one in each series.
constexpr int PlayedLong = 3;
constexpr int Hosted = 8;
constexpr int Won = 15;
constexpr int Invited = 19;

/// Gems are money: whatever becomes of a claim, the server has paid once and the card reads as claimed, or neither.
class ClaimsTest : public RoomsClient {
public:
    ClaimsTest() {
        LaunchToMainPage();
        OpenPage();
    }

    HomeAchievementsController& Page() { return *Find<HomeAchievementsController>(); }
    void OpenPage() {
        Tap("achievements");
        Settle();
    }
    void Settle() {
        Expect("the server's word", [&] { return Page().ready; });
    }
    static QString ClaimButton(int id) { return "claim" + QString::number(id); }
    Local::Account& Owner() { return ServerAccount(); }
    PersonalAchievement OnServer(int id) { return servers->Get<Local::AchievementService>().Of(Owner())[id - 1]; }
    /// Of this test's own claims, what the server has paid.
    int PaidFor(std::initializer_list<int> ids) {
        int gems = 0;
        for (const int id : ids)
            gems += OnServer(id).Claimed() ? OnServer(id).Diamonds() : 0;
        return gems;
    }
    void ExpectHonest(int id, int gemsBefore) {
        EXPECT_EQ(Owner().profile.Gem, gemsBefore + PaidFor({id}));
        EXPECT_EQ(textOf(Reach("pageGems")), QString::number(Owner().profile.Gem));
        Page().SelectGroup(OnServer(id).Group());
        Reach("achievement" + QString::number(id));
        EXPECT_EQ(FindShown(ClaimButton(id)) == nullptr, OnServer(id).Claimed());
    }
};

TEST_F(ClaimsTest, AListThatCannotBeReadIsReadWhenAskedAgain) {
    Click("back");
    Https().SetFault(Lists, Fault::Rubbish());
    Tap("achievements");
    ExpectText("ارتباط با سرویس دستاوردها انجام نشد؛ دوباره تلاش کنید.");
    Https().ClearFaults();
    EXPECT_FALSE(Reach(ClaimButton(PlayedLong))->isEnabled());
    Tap("retryAchievements");
    Settle();
    EXPECT_TRUE(Reach(ClaimButton(PlayedLong))->isEnabled());
}

TEST_F(ClaimsTest, AnotherGroupBeginsAtItsTop) {
    const QString hosted = "achievement" + QString::number(Hosted);
    Click("achievementGroup1");
    const QRectF place = boundsOf(Reach(hosted));
    Click("achievementGroup0");
    Wheel({540, 1200}, -9);
    Advance(1);
    Click("achievementGroup1");
    EXPECT_EQ(boundsOf(Reach(hosted)), place);
}

TEST_F(ClaimsTest, OnePressSendsOneClaimWhichPaysOnce) {
    const int gems = Owner().profile.Gem;
    Https().KeepRequests();
    QQuickItem* claim = Reach(ClaimButton(PlayedLong));
    const QPointF place = boundsOf(claim).center();
    Click(claim);
    Click(place);
    Reach("celebratedTitle");
    // The gems are still on their way.
    EXPECT_EQ(textOf(FindShown("pageGems")), QString::number(gems));
    Settle();
    EXPECT_EQ(Https().Requests(Claims).size(), 1);
    EXPECT_EQ(Owner().profile.Gem, gems + 100);
    ExpectHonest(PlayedLong, gems);
    EXPECT_FALSE(FindShown("achievementStatus"));
}

TEST_F(ClaimsTest, WhateverBecomesOfTheAnswerThePageShowsWhatTheServerHas) {
    const std::tuple<int, Fault, bool, const char*> answers[] = {
        {PlayedLong, Fault::Lost(), true, "وضعیت دریافت دوباره بررسی شد."},
        {Hosted, Fault::CutOff(), true, "وضعیت دریافت دوباره بررسی شد."},
        {Won, Fault::Rubbish(), false, "وضعیت دریافت دوباره بررسی شد."},
        {Won, Fault::Dropped(), false, "وضعیت دریافت دوباره بررسی شد."},
        {Won, Fault::Status(409, R"({"Code":"DIAMOND_BALANCE_LIMIT"})"), false, "موجودی الماس به سقف مجاز رسیده است."},
        {Won, Fault::Status(403), false, "شرایط دریافت این دستاورد در حال حاضر تأیید نشد."},
    };
    for (const auto& [id, fault, isPaid, text] : answers) {
        const int gems = Owner().profile.Gem;
        Https().SetFault(Claims, fault);
        Https().KeepRequests();
        Click("achievementGroup" + QString::number(OnServer(id).Group()));
        Tap(ClaimButton(id));
        Settle();
        Https().ClearFaults();
        EXPECT_EQ(Https().Requests(Claims).size(), 1);
        EXPECT_EQ(OnServer(id).Claimed(), isPaid);
        EXPECT_EQ(textOf(Reach("achievementStatus")), text);
        ExpectHonest(id, gems);
    }
}

TEST_F(ClaimsTest, WhoLeavesSignsOutOrIsKilledMeanwhileFindsWhatTheServerHas) {
    struct Case {
        int id;
        const char* lateAnswer;
        std::function<void()> leave;
    };
    const auto close = [this] { Click("back"); };
    const auto signOut = [this] {
        GameManager::instance->LogoutLocalOnly();
        Reach("login");
        SubmitLogin();
    };
    const auto kill = [this] { Relaunch(); };
    const Case cases[] = {
        {PlayedLong, Claims, close}, {Hosted, Lists, signOut}, {Won, Claims, kill}, {Invited, Balance, close}};
    for (const auto& [id, lateAnswer, leave] : cases) {
        SCOPED_TRACE(id);
        const int gems = Owner().profile.Gem;
        Click("achievementGroup" + QString::number(OnServer(id).Group()));
        Https().SetFault(lateAnswer, Fault::Late(), 1);
        Tap(ClaimButton(id));
        Expect("the late answer", [&] { return Https().LateAnswerCount() == 1; });
        leave();
        Https().ReleaseLateAnswers();
        ReachMainPage();
        EXPECT_TRUE(OnServer(id).Claimed());
        Expect("the gems of the claim",
               [&] { return textOf(Reach("mainGems")) == QString::number(Owner().profile.Gem); });
        OpenPage();
        ExpectHonest(id, gems);
    }
}

TEST_F(ClaimsTest, NothingMoreIsClaimedUntilTheGemsAreKnownAgain) {
    const int gems = Owner().profile.Gem;
    Https().SetFault(Balance, Fault::Status(500));
    Tap(ClaimButton(PlayedLong));
    Expect("the celebration's end", [&] { return !Page().mutating; });
    EXPECT_EQ(textOf(Reach("achievementStatus")), "دستاورد ثبت شده؛ بروزرسانی موجودی انجام نشد.");
    EXPECT_FALSE(Reach(ClaimButton(Invited))->isEnabled());
    Tap("retryAchievements");
    ExpectText("دستاورد ثبت شده؛ بروزرسانی موجودی را دوباره انجام دهید.");
    Https().ClearFaults();
    Tap("retryAchievements");
    Settle();
    ExpectHonest(PlayedLong, gems);

    // Of a claim that the list does not show, nobody can say that it was recorded.
    Https().SetFault(Claims, Fault::Dropped());
    Https().SetFault(Balance, Fault::Status(500));
    Tap(ClaimButton(Invited));
    ExpectText(
        "نتیجه را با بروزرسانی بررسی کنید؛ درخواست دریافت خودکار تکرار نمی‌شود.");
    Https().ClearFaults();
    Tap("retryAchievements");
    Settle();
    EXPECT_FALSE(OnServer(Invited).Claimed());
    ExpectHonest(Invited, Owner().profile.Gem);
}

TEST_F(ClaimsTest, ACelebrationThatIsCutShortLeavesTheWalletRight) {
    int gems = Owner().profile.Gem;
    Tap(ClaimButton(PlayedLong));
    Reach("celebratedTitle");
    Advance(1);
    Key(Qt::Key_Escape);
    EXPECT_FALSE(FindShown("celebratedTitle"));
    Settle();
    ExpectHonest(PlayedLong, gems);

    gems = Owner().profile.Gem;
    Tap(ClaimButton(Invited));
    Reach("celebratedTitle");
    GameManager::instance->LogoutLocalOnly();
    Reach("login");
    SubmitLogin();
    ReachMainPage();
    OpenPage();
    ExpectHonest(Invited, gems);
}

TEST_F(ClaimsTest, AProfileThatChangesWhileItIsReadIsReadOnceMore) {
    Https().SetFault(Balance, Fault::Late());
    Https().KeepRequests();
    const auto refreshed = Share(AchievementContext::ReadCurrent()->RefreshProfile({}));
    for (const auto field : {&LoginData::Gem, &LoginData::Avatar}) {
        Expect("the late answer", [&] { return Https().LateAnswerCount() == 1; });
        AccountMark().Change([&](LoginData& account) { account.*field = 7; });
        Https().ReleaseLateAnswers();
    }
    Expect("the outcome", [&] { return refreshed.IsDone(); });
    EXPECT_FALSE(refreshed.Result());
    EXPECT_EQ(Https().Requests(Balance).size(), 2);
    EXPECT_EQ(CachedAccount().Gem, 7);
    EXPECT_EQ(CachedAccount().Avatar, 7);
}

TEST_F(ClaimsTest, AClaimNeverOverlapsWithAGemTotal) {
    const int gems = Owner().profile.Gem;
    Https().SetFault("services/UpdateGem", Fault::Late(), 1);
    std::optional<bool> isSpent;
    MorvaneService::instance->UpdateGem(-10, [&](bool, bool ok) { isSpent = ok; });
    Expect("the late answer", [&] { return Https().LateAnswerCount() == 1; });
    Https().KeepRequests();
    Page().Claim(PlayedLong);
    Frames(20);
    EXPECT_EQ(Https().Requests(Claims).size(), 0);
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(isSpent, true);
    EXPECT_EQ(Owner().profile.Gem, gems - 10 + 100);
    ExpectHonest(PlayedLong, gems - 10);
}

} // namespace
} // namespace Dravelin::Achievements
