#include "clans/members/PanelClanMemberBinder.h"
#include "clans/window/ClanFeaturesController.h"
#include "protocol/AccessType.h"
#include "settings/GameState.h"
#include "tests/clans/pages/ClanPagesTest.h"
#include "ui/Toast.h"

namespace Dravelin::Clans {
namespace {

using Local::ClanEntry;
using Local::ClanHall;
using Local::Fault;

class ConnectedPage : public ClanPagesTest {
public:
    ClanFeaturesController& Window() { return *Find<ClanFeaturesController>(); }
    ClanEntry& Own() { return *servers->Get<ClanHall>().Find(ClanHall::ReadyClanId); }
    void OpenOwn() {
        OpenClans();
        Tap("کمانداران شب");
        Settle();
    }
    void Settle() {
        Expect("the clan", [&] { return !Window().busy && !Window().pages->busy; });
    }
    /// The members stand below the clan's summary, and only those in sight have rows.
    void TapMember(int row) {
        const QString name = Window().pages->Rows()[row].DisplayName;
        Expect(name, [&] {
            if (!FindShown(name))
                Wheel({540, 1000}, -1);
            return FindShown(name) != nullptr;
        });
        Tap(name);
    }
};

TEST_F(ConnectedPage, AClanThatCouldNotBeReadIsReadAgain) {
    Https().SetFault("clans/1/summary", Fault::Status(500));
    OpenOwn();
    Picture("clan-failed");
    EXPECT_FALSE(Manager().LastShowedClan);
    Https().ClearFaults();
    Tap("retryClan");
    Settle();
    Reach("openBoard");
    EXPECT_EQ(Manager().LastShowedClan->id, ClanHall::ReadyClanId);
}

TEST_F(ConnectedPage, FurtherMembersAreOneClickAway) {
    OpenOwn();
    Wheel({540, 1000}, -20);
    Advance(1);
    Click("moreMembers");
    Settle();
    EXPECT_EQ(Window().pages->Members().size(), Own().Rows(true).size());
    EXPECT_FALSE(FindShown("moreMembers"));
}

TEST_F(ConnectedPage, ARemovalIsCountedAndLeavesTheRecordsOpen) {
    OpenOwn();
    const QString before = textOf(Manager().txtGroupCount);
    TapMember(3);
    Https().SetFault("clans/1/members", Fault::Late(), 1);
    Tap("removeMember");
    Click("yes");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    EXPECT_FALSE(Find<PanelClanMemberBinder>()->Data().isEmpty()) << "the page would jump";
    Tap("clanEvents");
    Reach("recordLines");
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_TRUE(FindShown("recordLines"));
    Expect("the new count", [&] { return textOf(Manager().txtGroupCount) != before; });
}

TEST_F(ConnectedPage, AMembersPanelActsThroughTheWindow) {
    OpenOwn();
    const tblClansMembers member = Window().pages->Rows()[3];
    TapMember(3);
    Picture("clan-member");
    Tap("عضو عادی");
    Expect("the new rank", [&] { return Own().RankOf(member.userID) == ClanEntry::Ordinary; });
    Expect("the list", [&] { return !Window().actions->membershipBusy; });
    EXPECT_FALSE(FindShown("removeMember"));

    Tap("clanAchievements");
    Reach("recordCards");
    Click("back");
    TapMember(3);
    Tap("rewardMember");
    Reach("rewardGems");
    Look("clan-reward");
    Fill("rewardGems", "50");
    Click("confirmReward");
    Click("confirmReward");
    Expect("the notice", [] { return textOf(Toast::Instance->txt) == "انتقال الماس تأیید شد."; });
    Picture("clan-reward-given");
}

TEST_F(ConnectedPage, AMemberWhoIsAcceptedLateIsReadToo) {
    OpenOwn();
    const int members = Manager().LastShowedClan->memberCount;
    Tap("joinRequests");
    Reach("پذیرش");
    const std::optional<Clan> own = std::exchange(GameState::instance->clan, {});
    Click("پذیرش");
    ExpectText("شما عضویت در گروه انتخاب شده ندارید!");
    GameState::instance->clan = own;
    PassNotice();

    Https().SetFault("services/UpdateMemberStatus", Fault::Late(), 1);
    Click("پذیرش");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Click("back");
    Https().ReleaseLateAnswers();
    Expect("the new member", [&] { return Manager().LastShowedClan->memberCount == members + 1; });
}

TEST_F(ConnectedPage, StaffAnswerRequestsToAClanThatIsNeitherTheirsNorShownAnyMore) {
    OpenOwn();
    GameState::instance->clan.reset();
    GameState::instance->CashUserData->AccType = AccessType::GameManager;
    Tap("joinRequests");
    Reach("پذیرش");
    Manager().ShowClan(servers->Get<ClanHall>().All().last().clan.id);
    Settle();
    Click("پذیرش");
    ExpectText("درخواست ارسال شد!");
}

TEST_F(ConnectedPage, OffersNoSecondChangeOfMembersBeforeTheFirstHasEnded) {
    OpenOwn();
    Https().SetFault("services/ChangeUserType", Fault::Late(), 1);
    TapMember(3);
    Tap("عضو عادی");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    TapMember(2);
    EXPECT_FALSE(Reach("removeMember")->isEnabled() || Reach("لیدر")->isEnabled());
    Https().ReleaseLateAnswers();
    Expect("the end", [&] { return Reach("removeMember")->isEnabled() && Reach("لیدر")->isEnabled(); });
}

TEST_F(ConnectedPage, TheNextSignInFindsNothingOpen) {
    OpenOwn();
    Tap("editClan");
    GameState::instance->LogoutLocalOnly();
    Frames(2);
    EXPECT_FALSE(ClansManager::instance);
    SubmitLogin();
    ReachMainPage();
    OpenOwn();
    EXPECT_EQ(Manager().LastShowedClan->id, ClanHall::ReadyClanId);
    EXPECT_FALSE(FindShown("sendClan"));
}

} // namespace
} // namespace Dravelin::Clans
