#include "interaction/details/InteractionDetailsView.h"
#include "tests/interaction/InteractionTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class GameDetails : public InteractionTest {
protected:
    GameDetails() : InteractionTest("Interaction/details/GameDetails") {
        view = componentInChildren<InteractionDetailsView>(scene);
        view->Initialize(controller);
    }

    /// Three a day, with every second day a night.
    static InteractionJournalEntry Entry(qint64 id) {
        static const QString categories[] = {"event", "action", "inquiry", "information"};
        return {.Id = id,
                .Day = int(id / 6) + 1,
                .Phase = id / 3 % 2 ? "Night" : "Day",
                .Category = categories[id % 4],
                .Header = "رویداد " + QString::number(id),
                .Body = id % 3 ? "بازیکن 3 از بازی خارج شد." : "",
                .Private = id % 4 == 1};
    }
    /// A page or state with the entries from `first` to `last`; with `more`, older ones are left.
    void SetJournal(qint64 first, qint64 last, bool more) {
        state.Journal = InteractionJournalPage{.AudienceKey = "all", .HasMore = more};
        if (more)
            state.Journal->BeforeId = first;
        for (qint64 id = first; id <= last; ++id)
            state.Journal->Entries += Entry(id);
    }
    void SendPage(qint64 first, qint64 last, bool more) {
        SetJournal(first, last, more);
        state.JournalPageOnly = true;
        Send();
        state.JournalPageOnly = false;
    }

    QStringList Headers(const QString& beginning = {}) {
        QStringList headers;
        const QAbstractItemModel& rows = *view->Rows();
        for (int row = 0; row < rows.rowCount(); ++row)
            headers += rows.index(row, 0).data(Qt::UserRole).toMap()["Header"].toString();
        headers.removeIf([&](const QString& header) { return !header.startsWith(beginning); });
        return headers;
    }

    InteractionDetailsView* view = nullptr;
};

TEST_F(GameDetails, TellTheStateWhatThePlayerLearntAndTheJournal) {
    state.Scenario.Id = 8;
    state.PublicState.Defenders = {1, 4};
    state.PublicState.Votes = {{1, 3}, {4, 5}};
    state.Private->Domain.InquiryResults = ParseJson(R"([{"Target":3,"IsDeraz":true,"Night":1}])");
    SetJournal(1, 9, false);
    Send();
    Click("وضعیت بازی");
    EXPECT_THAT(Headers(), AllOf(Contains("وضعیت جاری بازی"), Contains("اطلاعات دریافت شده من"), Contains("آرا"),
                                 Contains("نتیجه استعلام شب 1"), Contains("شب 2")));
    Picture("game-details");

    // What has not changed stays where it is.
    Wheel(centreOf(view->panel), -3);
    Advance(0.5);
    auto* list = FindShown("detailsList");
    const double place = valueOf(list, "contentY").toDouble();
    EXPECT_GT(place, 0);
    Send();
    EXPECT_EQ(valueOf(list, "contentY").toDouble(), place);

    controller.Disconnect();
    EXPECT_FALSE(isShown(view->panel));
    EXPECT_FALSE(FindShown("gameDetails"));
}

TEST_F(GameDetails, TheJournalIsReadPageByPage) {
    Send();
    Click("gameDetails");
    EXPECT_TRUE(Shows("هنوز رویدادی ثبت نشده است."));
    SetJournal(31, 60, true);
    Send();
    SendPage(1, 30, false);
    SetJournal(61, 75, false);
    Send();
    EXPECT_EQ(Headers("رویداد ").size(), 60);
    EXPECT_EQ(Headers("رویداد ").first(), "رویداد 75");
    EXPECT_EQ(Headers("رویداد ").last(), "رویداد 16");

    view->ShowEarlier();
    EXPECT_EQ(Headers("رویداد ").first(), "رویداد 15");
    EXPECT_FALSE(view->hasEarlier);
    Picture("game-details-earlier");
    Click("جدیدترین رویدادها");
    EXPECT_EQ(Headers("رویداد ").first(), "رویداد 75");
    EXPECT_TRUE(view->isAtLatest);
}

TEST_F(GameDetails, OlderEventsAreAskedForAndARefusalIsTold) {
    SetJournal(101, 160, true);
    Send();
    Click("gameDetails");
    view->ShowEarlier();
    ASSERT_EQ(replies.size(), 1);
    EXPECT_EQ(replies[0].Choice, "101");
    EXPECT_THAT(Headers(), Contains("سابقه"));
    view->ShowEarlier();
    EXPECT_EQ(replies.size(), 1);
    Answer(replies[0], false);
    EXPECT_THAT(Headers(), Contains("سابقه"));

    view->ShowEarlier();
    ASSERT_EQ(replies.size(), 2);
    SendPage(41, 100, true);
    EXPECT_THAT(Headers(), Not(Contains("سابقه")));
    EXPECT_EQ(Headers("رویداد ").first(), "رویداد 100");

    view->ShowEarlier();
    controller.Disconnect();
    controller.BeginConnection(state.Scenario.Id);
    Send();
    Answer(replies.last(), true);
    Click("gameDetails");
    EXPECT_THAT(Headers(), Not(Contains("سابقه"))) << "the page was lost with the link";

    state.GameInstanceId = QUuid::createUuid();
    state.Journal.reset();
    Send();
    EXPECT_FALSE(isShown(view->panel));
    Click("gameDetails");
    EXPECT_THAT(Headers("رویداد "), IsEmpty());
}

} // namespace
} // namespace Dravelin::NewScenariosClient
