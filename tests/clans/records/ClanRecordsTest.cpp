#include "clans/client/ClanNames.h"
#include "clans/records/ClanRecordsPanel.h"
#include "localserver/backend/SampleData.h"
#include "localserver/clans/ClanHall.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Clans {
namespace {

using Local::Fault;

class ClanRecordsTest : public RoomsClient {
public:
    ClanRecordsTest() {
        LaunchToMainPage();
        instantiate("Clans/window/ClanWindow", stage->SafeArea());
        OpenClan(Local::ClanHall::ReadyClanId);
    }

    void OpenClan(int id) {
        Window().OpenClan(id);
        Expect("the clan", [&] { return !Window().busy && Window().canOpenRecords; });
    }
    ClanFeaturesController& Window() const { return *Find<ClanFeaturesController>(); }

    ClanRecordsPanel& Panel() const { return *Find<ClanRecordsPanel>(); }
    void Open(int section) {
        Panel().OpenRecords(section);
        Settle();
    }
    void Settle() {
        Expect("the records", [&] { return !Panel().Pages()->IsLoading() && !Panel().claiming; });
        Frames(2);
    }
    int Count() const { return Panel().Rows()->rowCount(); }
    qint64 Treasury() { return servers->Get<Local::ClanHall>().Find(Local::ClanHall::ReadyClanId)->diamonds; }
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
        EXPECT_EQ(Panel().Pages()->Status(), "");
        EXPECT_EQ(Panel().Pages()->HasMore(), isPaged);
        const int first = Count();
        EXPECT_GT(first, 10);
        Look(QString("clan-records-") + picture);
        while (Panel().Pages()->HasMore()) {
            Panel().Pages()->LoadMore();
            Settle();
        }
        EXPECT_EQ(Count() > first, isPaged);
        EXPECT_EQ(Panel().Pages()->Status(), "");
    }
}

TEST_F(ClanRecordsTest, AListThatWasScrolledLeavesNoRowsInTheNext) {
    Open(ClanRecordsPanel::Treasury);
    Wheel(boundsOf(stage->DesignArea()).center(), -12);
    Advance(1);
    Click("back");
    Open(ClanRecordsPanel::Quotas);
    for (const ClanRecordView& record : Panel().Rows()->Records().first(4))
        EXPECT_TRUE(FindShown("record" + record.key));
}

TEST_F(ClanRecordsTest, WhatCannotBeReadIsAskedForAgainWhereItStopped) {
    Open(ClanRecordsPanel::Events);
    Https().SetFault("clan-achievements/1/events", Fault::Rubbish());
    Panel().Pages()->LoadMore();
    Settle();
    EXPECT_EQ(Count(), 30);
    EXPECT_TRUE(Shows("دریافت یا ثبت اطلاعات انجام نشد؛ دوباره تلاش کنید."));
    Https().ClearFaults();
    Tap("more");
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

    Window().OpenClan(Local::SampleData::FirstClanId);
    EXPECT_FALSE(Panel().IsOpen());
    EXPECT_EQ(Count(), 0);
    Panel().OpenRecords(ClanRecordsPanel::Events);
    EXPECT_FALSE(Panel().IsOpen()) << "before it is known what the player may do there";
}

TEST_F(ClanRecordsTest, ALostClaimIsSentOnceAndTheListTellsWhatBecameOfIt) {
    Open(ClanRecordsPanel::Achievements);
    const auto claimable = [&] {
        return std::ranges::find_if(Panel().Rows()->Records(), &ClanRecordView::canClaim)->key;
    };
    Https().KeepRequests();
    Https().SetFault("clan-achievements/1/claim", Fault::Lost());
    const qint64 before = Treasury();
    const QString lost = claimable();
    Tap("record" + lost);
    Click("record" + lost);
    Settle();
    EXPECT_EQ(Https().Requests("clan-achievements/1/claim").size(), 1);
    EXPECT_GT(Treasury(), before);
    Expect("the treasury", [&] { return Window().gem == GroupedNumber(Treasury()); });
    EXPECT_TRUE(Shows("نتیجه دریافت مشخص نیست؛ وضعیت دستاورد را بروز کنید."));
    EXPECT_TRUE(Panel().Rows()->Records()[Panel().Rows()->IndexOf(lost)].isClaimed);
}

TEST_F(ClanRecordsTest, ThoseWhoMayNotClaimOnlyLook) {
    const int other = Local::SampleData::FirstClanId;
    servers->Get<Local::ClanHall>().Find(other)->days.append({.BusinessDate = "2026-01-01", .GameSeconds = 36'000});
    OpenClan(other);
    Open(ClanRecordsPanel::Achievements);
    EXPECT_TRUE(Panel().Rows()->Records().first().canClaim);
    Https().KeepRequests();
    for (const ClanRecordView& record : Panel().Rows()->Records())
        Panel().RowClicked(record.key);
    EXPECT_TRUE(Https().Requests("clan-achievements/1/claim").isEmpty());
    EXPECT_FALSE(FindShown("دریافت دستاورد"));
}

TEST_F(ClanRecordsTest, AMembersRowLeadsToTheProfile) {
    Open(ClanRecordsPanel::Activity);
    Https().KeepRequests();
    Tap("activityDays");
    Tap("۳۰ روز اخیر");
    Settle();
    EXPECT_EQ(Panel().period, 2);
    const auto asked = Https().Requests("clan-achievements/1/members");
    ASSERT_EQ(asked.size(), 1);
    EXPECT_TRUE(asked[0].target.contains("days=30"));

    const QString row = "record" + Panel().Rows()->Records().first().key;
    Https().SetFault("services/GetProfileAchivementByID", Fault::Late(), 1);
    Tap(row);
    Expect("the request", [&] { return Https().LateAnswerCount() == 1; });
    Panel().Pages()->Refresh();
    Settle();
    Https().ReleaseLateAnswers();
    PassNotice();
    EXPECT_FALSE(FindShown("cardName")) << "the list was read anew meanwhile";
    Tap(row);
    Reach("cardName");
}

} // namespace
} // namespace Dravelin::Clans
