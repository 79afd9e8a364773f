#include "clans/client/ClanNames.h"
#include "clans/window/ClanFeaturesController.h"
#include "core/Files.h"
#include "localserver/clans/ClanHall.h"
#include "settings/AccountMark.h"
#include "tests/support/walk/RoomsClient.h"
#include "ui/text/InteractionText.h"

#include <QDir>

namespace Dravelin::Clans {
namespace {

using Local::ClanHall;
using Local::Fault;
using Local::Response;

constexpr auto Transfers = "clan-achievements/treasury/transfers";

/// The window of the newer clan service in the running client, on the clan that the ready account has founded.
class ClanWindow : public RoomsClient {
public:
    void OpenWindow() {
        m_window = instantiate("Clans/window/ClanWindow", stage->SafeArea());
        Open(ClanHall::ReadyClanId);
    }
    void Open(int clan) {
        Window().OpenClan(clan);
        Settle();
    }
    void Settle() {
        Expect("the clan", [&] { return !Window().busy && !Pages().busy; });
    }
    ClanFeaturesController& Window() const { return *componentOf<ClanFeaturesController>(m_window); }
    ClanMemberPages& Pages() const { return *componentOf<ClanMemberPages>(m_window); }
    ClanMemberActions& Actions() const { return *componentOf<ClanMemberActions>(m_window); }
    ClanMemberActionDialog& Dialog() const { return *Find<ClanMemberActionDialog>(); }
    Local::ClanEntry& Clan() { return *servers->Get<ClanHall>().Find(ClanHall::ReadyClanId); }

    /// The last is neither special nor of high rank.
    tblClansMembers Select() {
        const tblClansMembers member = Pages().Rows().last();
        Actions().SelectMember(member);
        return member;
    }
    void Await() {
        Expect("the answer", [&] { return !Dialog().busy; });
    }
    void Confirm() {
        Click("confirmReward");
        Await();
    }
    /// Up to the press that sends it.
    void PrepareTransfer(const QString& gems) {
        Select();
        PrepareTransferToSelected(gems);
    }
    void PrepareTransferToSelected(const QString& gems) {
        Actions().OpenMemberAction(false);
        Await();
        Fill("rewardGems", gems);
        Click("confirmReward");
        EXPECT_TRUE(Dialog().reviewed);
    }

private:
    QPointer<QQuickItem> m_window;
};

TEST_F(ClanWindow, ARetryAfterTheSignInOpensTheClanThatWasAskedFor) {
    LaunchToLogin();
    OpenWindow();
    EXPECT_THAT(Window().status.toStdString(), testing::HasSubstr("سرویس کلن در دسترس نیست"));
    EXPECT_TRUE(Window().canRetry);
    SubmitLogin();
    ReachMainPage();
    Window().Retry();
    Settle();
    EXPECT_EQ(Window().status, "");
    EXPECT_EQ(Window().gem, GroupedNumber(Clan().diamonds));
    EXPECT_EQ(Pages().Members().size(), ClanMembersPage::Size);
}

TEST_F(ClanWindow, OnlyTheClanThatWasOpenedLastIsShown) {
    LaunchToMainPage();
    OpenWindow();
    QList<int> shown;
    QObject::connect(&Window(), &ClanFeaturesController::clanRead,
                     [&](const Dravelin::Clan& clan) { shown += clan.id; });
    const int other = servers->Get<ClanHall>().All().last().clan.id;
    Https().SetFault("clans/1/", Fault::Late(), 2);
    Window().OpenClan(ClanHall::ReadyClanId);
    EXPECT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 2; }));
    Window().OpenClan(other);
    EXPECT_TRUE(WaitFor([&] { return !Window().busy; }));
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(shown, QList{other});
    EXPECT_EQ(Pages().Members().first().ClanId, other);
}

TEST_F(ClanWindow, AListThatChangesWhileItIsReadBeginsAnewOnce) {
    LaunchToMainPage();
    OpenWindow();
    Select();
    const auto asked = [&] { return Https().Requests("clans/1/members").size(); };
    ++Clan().revision;
    Pages().LoadMore();
    Settle();
    EXPECT_EQ(Pages().Members().size(), ClanMembersPage::Size);
    EXPECT_TRUE(Actions().canReward);
    Pages().LoadMore();
    Settle();
    EXPECT_EQ(Pages().Members().size(), Clan().Rows(true).size());

    const auto before = asked();
    Https().SetFault("clans/1/members", Fault::Status(409, R"({"Code":"MEMBER_LIST_CHANGED"})"), 3);
    Pages().Reload();
    Settle();
    EXPECT_EQ(asked(), before + 2);
    EXPECT_EQ(Window().status, "فهرست اعضا تغییر کرده؛ از ابتدا دریافت کنید.");
    Https().ClearFaults();
    Pages().ChangeSort(int(ClanMemberSort::Legacy));
    Settle();
    EXPECT_TRUE(std::ranges::is_sorted(Pages().Members(), {}, &ClanMember::Id));
}

TEST_F(ClanWindow, ADoubleClickReviewsARewardButDoesNotGiveIt) {
    LaunchToMainPage();
    OpenWindow();
    Select();
    Actions().OpenMemberAction(false);
    Await();
    Fill("rewardGems", "50");
    DoubleClick(centreOf(FindShown("confirmReward")));
    EXPECT_TRUE(Dialog().reviewed && !Dialog().busy);
    Confirm();
    EXPECT_FALSE(Dialog().IsOpen());
}

TEST_F(ClanWindow, AMemberWhoIsChosenWhileTheListIsReadAnewCanBeRewardedThen) {
    LaunchToMainPage();
    OpenWindow();
    const tblClansMembers member = Pages().Rows().last();
    Pages().Reload();
    Actions().SelectMember(member);
    EXPECT_FALSE(Actions().canReward);
    Settle();
    EXPECT_TRUE(Actions().canReward);
}

class UnansweredTransfer : public ClanWindow, public testing::WithParamInterface<Fault> {};

INSTANTIATE_TEST_SUITE_P(Clans, UnansweredTransfer, testing::Values(Fault::Lost(), Fault::CutOff()));

TEST_P(UnansweredTransfer, IsRepeatedUnderItsIdAndPaysOnce) {
    LaunchToMainPage();
    OpenWindow();
    const qint64 treasury = Clan().diamonds;
    Https().SetFault(Transfers, GetParam(), 1);
    PrepareTransfer("۵۰");
    Confirm();
    EXPECT_EQ(Clan().diamonds, treasury - 50);
    EXPECT_TRUE(Dialog().pending && Actions().hasPendingReward);
    Dialog().Hide();

    // Whoever is chosen next, the pending reward comes first.
    Actions().SelectMember(Pages().Rows()[3]);
    Actions().OpenMemberAction(false);
    Look("clan-pending-reward");
    Confirm();
    EXPECT_FALSE(Dialog().IsOpen() || Actions().hasPendingReward);
    EXPECT_EQ(Window().status, "انتقال الماس تأیید شد.");
    Expect("the new balance", [&] { return Window().gem == GroupedNumber(treasury - 50); });
    EXPECT_EQ(Clan().diamonds, treasury - 50);
}

TEST_F(ClanWindow, AMissingReceiptKeepsTheRewardPending) {
    LaunchToMainPage();
    OpenWindow();
    const auto elsewhere = Response::Status(307).WithHeader("Location", "/" + QByteArray(Transfers));
    Https().SetFault(Transfers, Fault::Answer(elsewhere), 1);
    PrepareTransfer("50");
    Confirm();
    Click("recoverReward");
    Await();
    EXPECT_THAT(Dialog().status.toStdString(), testing::HasSubstr("رسید هنوز پیدا نشد"));
    const qint64 treasury = Clan().diamonds;
    Confirm();
    EXPECT_EQ(Clan().diamonds, treasury - 50);
    EXPECT_FALSE(Actions().hasPendingReward);
}

// It would stand before every other reward.
TEST_F(ClanWindow, ARewardThatIsRefusedForGoodCanBePutAside) {
    LaunchToMainPage();
    OpenWindow();
    Https().SetFault(Transfers, Fault::Dropped(), 1);
    PrepareTransfer("500000");
    Confirm();
    Clan().RowOf(ServerAccount().profile.ID)->userType = ClanMembership::Leader;
    Pages().Reload();
    Settle();
    Confirm();
    EXPECT_EQ(Dialog().status, "دسترسی لازم برای این کار را ندارید.");
    EXPECT_FALSE(FindShown("putRewardAside"));
    Click("recoverReward");
    Await();
    Look("clan-reward-unknown");
    Click("putRewardAside");
    Look("clan-reward-put-aside");
    ExpectText("انتقال 500,000 الماس");
    Click("خیر");
    EXPECT_TRUE(Actions().hasPendingReward);
    Click("putRewardAside");
    Click("بله");
    EXPECT_FALSE(Dialog().IsOpen() || Actions().hasPendingReward);
}

TEST_F(ClanWindow, AnOlderReadingOfTheTreasuryDoesNotReplaceANewerOne) {
    LaunchToMainPage();
    OpenWindow();
    for (const Action& begin : {Action([this] { Forget(Window().RefreshStats()); }),
                                Action([this] { Window().OpenClan(ClanHall::ReadyClanId); })}) {
        Https().SetFault("clan-achievements/1/stats", Fault::Late(), 1);
        begin();
        ASSERT_TRUE(WaitFor([this] { return Https().LateAnswerCount() == 1; }));
        Clan().diamonds -= 50;
        Forget(Window().RefreshStats());
        const QString newest = GroupedNumber(Clan().diamonds);
        ASSERT_TRUE(WaitFor([&] { return Window().gem == newest; }));
        Https().ReleaseLateAnswers();
        Settle();
        EXPECT_EQ(Window().gem, newest);
    }
}

TEST_F(ClanWindow, WhatCanBeReadAgainIsSaidUntilItHasBeenRead) {
    LaunchToMainPage();
    Https().SetFault("clan-achievements/1/stats", Fault::Dropped(), 1);
    OpenWindow();
    const QString failure = Window().status;
    EXPECT_FALSE(failure.isEmpty());
    Pages().ChangeSort(int(ClanMemberSort::Legacy));
    Settle();
    EXPECT_EQ(Window().status, failure);
    EXPECT_TRUE(Window().canRetry);
    Forget(Window().RefreshStats());
    Expect("the treasury", [&] { return Window().gem == GroupedNumber(Clan().diamonds); });
    EXPECT_EQ(Window().status, "");
    EXPECT_FALSE(Window().canRetry);
}

TEST_F(ClanWindow, AFoundersRewardToThemselfComesIntoTheWallet) {
    LaunchToMainPage();
    OpenWindow();
    const int gems = CachedAccount().Gem;
    Actions().SelectMember(Pages().Rows().first());
    PrepareTransferToSelected("50");
    Https().SetFault("services/getBaseData", Fault::Dropped());
    Confirm();
    Expect("the failure", [&] { return Window().canRetry; });
    EXPECT_THAT(Window().status.toStdString(), testing::HasSubstr("دریافت اطلاعات تازه حساب انجام نشد"));
    Https().SetFault("clan-achievements/1/stats", Fault::Dropped(), 1);
    Forget(Window().RefreshStats());
    Expect("both failures", [&] { return Window().status.contains('\n'); });
    Forget(Window().RefreshStats());
    Expect("the treasury", [&] { return !Window().status.contains('\n'); });
    EXPECT_TRUE(Window().canRetry);
    Https().ClearFaults();
    Window().Retry();
    Expect("the new balance", [&] { return CachedAccount().Gem == gems + 50; });
}

// The next purchase sends a total that is made from them.
TEST_F(ClanWindow, TheWalletIsReadAgainThoughTheAnswerToARewardWasLost) {
    LaunchToMainPage();
    OpenWindow();
    const int gems = CachedAccount().Gem;
    Actions().SelectMember(Pages().Rows().first());
    Https().SetFault(Transfers, Fault::Lost(), 1);
    PrepareTransferToSelected("50");
    Confirm();
    EXPECT_TRUE(Actions().hasPendingReward);
    Expect("the new balance", [&] { return CachedAccount().Gem == gems + 50; });
}

TEST_F(ClanWindow, AMemberGetsAQuotaATitleAndARank) {
    LaunchToMainPage();
    OpenWindow();
    tblClansMembers member = Select();
    Actions().OpenMemberAction(false);
    Await();
    Click("کاربر ویژه");
    Await();
    EXPECT_EQ(Dialog().quotas.size(), ClanPageQuery::Size);
    Click("moreQuotas");
    Await();
    EXPECT_GT(Dialog().quotas.size(), ClanPageQuery::Size);
    Look("clan-grant");
    Click("confirmReward");
    Confirm();
    EXPECT_EQ(Clan().assignments.last().UserId, member.userID);

    Actions().OpenMemberAction(true);
    Fill("responsibility", "گردانندهٔ شب");
    Look("clan-responsibility");
    Click("confirmReward");
    Confirm();
    EXPECT_EQ(Pages().Members().last().Responsibility, "گردانندهٔ شب");

    const QString name = InteractionText::Quoted(member.DisplayName);
    Forget(Actions().ChangeMembership(member, ClanMembership::CoLeader));
    Expect("the change", [&] { return !Actions().membershipBusy; });
    EXPECT_EQ(Window().status, name + ": تغییر عضویت ثبت شد.");
    EXPECT_EQ(Clan().RankOf(member.userID), ClanMembership::CoLeader);
    Forget(Actions().ChangeMembership(member, {}));
    Expect("the removal", [&] { return !Actions().membershipBusy; });
    EXPECT_EQ(Window().status, name + ": عضو از کلن اخراج شد.");
    EXPECT_FALSE(Pages().Find(member.Id, member.userID));
}

TEST_F(ClanWindow, AnUnansweredChangeOfRankIsNotCalledAFailure) {
    LaunchToMainPage();
    OpenWindow();
    Https().SetFault("services/ChangeUserType", Fault::Lost());
    Https().SetFault("clans/1/members", Fault::Dropped());
    Forget(Actions().ChangeMembership(Select(), ClanMembership::CoLeader));
    Expect("the change", [&] { return !Actions().membershipBusy; });
    EXPECT_THAT(Window().status.toStdString(), testing::HasSubstr("نتیجه تغییر مشخص نیست"));
}

TEST_F(ClanWindow, ADamagedJournalBlocksOnlyRewards) {
    LaunchToMainPage();
    OpenWindow();
    Https().SetFault(Transfers, Fault::Dropped(), 1);
    PrepareTransfer("50");
    Confirm();
    const QDir folder(DataFolder() + "/ClanOperations");
    const QString journal = folder.filePath(folder.entryList(QDir::Files).first());
    EXPECT_TRUE(ReplaceFile(journal, "{"));

    Relaunch();
    ReachMainPage();
    OpenWindow();
    EXPECT_THAT(Window().status.toStdString(), testing::HasSubstr("اطلاعات پیگیری پاداش قابل خواندن نیست"));
    EXPECT_EQ(Pages().Members().size(), ClanMembersPage::Size);
    Select();
    Actions().OpenMemberAction(false);
    EXPECT_THAT(Dialog().status.toStdString(), testing::HasSubstr("با پشتیبانی تماس بگیرید"));
    EXPECT_FALSE(Dialog().canConfirm);
    EXPECT_EQ(ReadFile(journal, 10), "{");
}

} // namespace
} // namespace Dravelin::Clans
