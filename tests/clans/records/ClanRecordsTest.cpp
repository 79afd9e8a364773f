#include "clans/records/ClanRecordsPanel.h"
#include "localserver/clans/ClanHall.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Clans {
namespace {

using Local::Fault;

class ClanRecordsTest : public RoomsClient {
public:
    ClanRecordsTest() {
        LaunchToMainPage();
        m_page = instantiate("Clans/records/ClanRecordsPage", stage->SafeArea());
        Panel().SetClan(*ClanContext::ReadCurrent(), Local::ClanHall::ReadyClanId, true);
    }

    ClanRecordsPanel& Panel() const { return *componentOf<ClanRecordsPanel>(m_page); }
    void Open(int section) {
        Panel().OpenRecords(section);
        Settle();
    }
    void Settle() {
        Expect("the records", [&] { return !Panel().busy && !Panel().claiming; });
        Frames(2);
    }
    int Count() const { return Panel().Rows()->rowCount(); }
    qint64 Treasury() { return servers->Get<Local::ClanHall>().Find(Local::ClanHall::ReadyClanId)->diamonds; }

private:
    QPointer<QQuickItem> m_page;
};

TEST_F(ClanRecordsTest, EverySectionIsReadToItsEnd) {
    const std::tuple<ClanRecordsPanel::Section, const char*, bool> sections[] = {
        {ClanRecordsPanel::Achievements, "achievements", false},
        {ClanRecordsPanel::Received, "received", true},
        {ClanRecordsPanel::Events, "events", true},
        {ClanRecordsPanel::Treasury, "treasury", true},
        {ClanRecordsPanel::Quotas, "quotas", true},
        {ClanRecordsPanel::Assignments, "special-users", true},
        {ClanRecordsPanel::Daily, "days", true},
        {ClanRecordsPanel::Activity, "activity", true},
        {ClanRecordsPanel::Overview, "overview", false},
    };
    for (const auto& [section, picture, isPaged] : sections) {
        SCOPED_TRACE(picture);
        Open(section);
        EXPECT_EQ(Panel().status, "");
        EXPECT_EQ(Panel().canLoadMore, isPaged);
        const int first = Count();
        EXPECT_GT(first, 10);
        Look(QString("clan-records-") + picture);
        while (Panel().canLoadMore) {
            Panel().LoadMore();
            Settle();
        }
        EXPECT_EQ(Count() > first, isPaged);
        EXPECT_EQ(Panel().status, "");
    }
}

TEST_F(ClanRecordsTest, WhatCannotBeReadIsAskedForAgainWhereItStopped) {
    Open(ClanRecordsPanel::Events);
    Https().SetFault("clan-achievements/1/events", Fault::Rubbish());
    Panel().LoadMore();
    Settle();
    EXPECT_EQ(Count(), 30);
    EXPECT_TRUE(Shows("دریافت یا ثبت اطلاعات انجام نشد؛ دوباره تلاش کنید."));
    Https().ClearFaults();
    Tap("retryRecords");
    Settle();
    EXPECT_GT(Count(), 30);

    Https().SetFault("clan-achievements/1/quotas", Fault::Status(401));
    Open(ClanRecordsPanel::Quotas);
    EXPECT_TRUE(Shows("نشست معتبر نیست؛ دوباره وارد حساب شوید."));
    Look("clan-records-failed");
    Https().SetFault("clan-achievements/1/quotas", Fault::Answer(Local::Response::Text("[]")));
    Tap("تلاش دوباره");
    Settle();
    EXPECT_TRUE(Shows("موردی ثبت نشده است."));
}

TEST_F(ClanRecordsTest, ALatePageOfAnotherSectionOrClanIsDropped) {
    Https().SetFault("clan-achievements/1/events", Fault::Late());
    Panel().OpenRecords(ClanRecordsPanel::Events);
    Open(ClanRecordsPanel::Daily);
    const QString first = Panel().Rows()->Records().first().key;
    Https().ReleaseLateAnswers();
    Advance(1);
    EXPECT_EQ(Panel().Rows()->Records().first().key, first);

    Panel().SetClan(*ClanContext::ReadCurrent(), 2, false);
    EXPECT_FALSE(Panel().IsOpen());
    EXPECT_EQ(Count(), 0);
    Panel().LeaveClan();
    Panel().OpenRecords(ClanRecordsPanel::Events);
    EXPECT_FALSE(Panel().IsOpen());
}

TEST_F(ClanRecordsTest, ALostClaimIsSentOnceAndTheListTellsWhatBecameOfIt) {
    Open(ClanRecordsPanel::Achievements);
    const auto claimable = [&] {
        return std::ranges::find_if(Panel().Rows()->Records(), &ClanRecordView::canClaim)->key;
    };
    int changes = 0;
    QObject::connect(&Panel(), &ClanRecordsPanel::treasuryChanged, [&] { ++changes; });
    Https().KeepRequests();
    Https().SetFault("clan-achievements/1/claim", Fault::Lost());
    const qint64 before = Treasury();
    const QString lost = claimable();
    Tap("record" + lost);
    Click("record" + lost);
    Settle();
    EXPECT_EQ(Https().Requests("clan-achievements/1/claim").size(), 1);
    EXPECT_GT(Treasury(), before);
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(Shows("نتیجه دریافت مشخص نیست؛ وضعیت دستاورد را بروز کنید."));
    EXPECT_TRUE(Panel().Rows()->Records()[Panel().Rows()->IndexOf(lost)].isClaimed);
}

TEST_F(ClanRecordsTest, ThoseWhoMayNotClaimOnlyLook) {
    Panel().SetClan(*ClanContext::ReadCurrent(), Local::ClanHall::ReadyClanId, false);
    Open(ClanRecordsPanel::Achievements);
    Https().KeepRequests();
    for (const ClanRecordView& record : Panel().Rows()->Records())
        Panel().RowClicked(record.key);
    EXPECT_TRUE(Https().Requests("clan-achievements/1/claim").isEmpty());
    EXPECT_FALSE(FindShown("دریافت دستاورد"));
}

TEST_F(ClanRecordsTest, AMembersRowLeadsToTheProfile) {
    Open(ClanRecordsPanel::Activity);
    QList<int> chosen;
    QObject::connect(&Panel(), &ClanRecordsPanel::playerChosen, [&](int userId) { chosen.append(userId); });
    const ClanRecordView first = Panel().Rows()->Records().first();
    Tap("record" + first.key);
    EXPECT_EQ(chosen, QList{first.userId});

    Https().KeepRequests();
    Tap("activityDays");
    Tap("۳۰ روز اخیر");
    Settle();
    EXPECT_EQ(Panel().period, 2);
    const auto asked = Https().Requests("clan-achievements/1/members");
    ASSERT_EQ(asked.size(), 1);
    EXPECT_TRUE(asked[0].target.contains("days=30"));
}

} // namespace
} // namespace Dravelin::Clans
