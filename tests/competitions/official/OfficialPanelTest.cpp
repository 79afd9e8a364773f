#include "competitions/official/OfficialPanel.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/ranking/RankingService.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Competitions {
namespace {

using Fault = Local::CompetitionDesk::Fault;
using Local::RankingService;

class OfficialPanelTest : public RoomsClient {
public:
    OfficialPanelTest() {
        LaunchToRoomList();
        Expect("competitions", [&] { return Bridge().isOfficialEnabled; });
    }

    static PublicLobbyBridge& Bridge() { return *PublicLobbyBridge::Active; }
    OfficialPanel& Panel() { return *Find<OfficialPanel>(); }
    Local::CompetitionDesk& Desk() { return servers->Get<Local::CompetitionDesk>(); }
    void OpenResult(const QUuid& game = {}) {
        Bridge().Official.OpenResult(*Bridge().Account(), game, RankingService::OpenEvent);
        Settle();
    }
    void Settle() {
        Expect("the competition", [&] { return !Panel().Pages()->IsLoading(); });
    }
    void Do(const QString& button) {
        Click(button);
        Settle();
    }
    qsizetype Count() { return Panel().Rows()->Records().size(); }
};

TEST_F(OfficialPanelTest, OffersTheEventsForWhichARoomMayBeMade) {
    Tap("newRoom");
    Desk().SetFault("official-scopes", Fault::Refused("Unavailable"));
    Tap("officialRoom");
    Expect("the failure", [&] { return Panel().Pages()->CanRetry(); });
    Look("official-failed");
    Do("تلاش دوباره");
    Look("official-choices");
    const Results::ResultRow event = Panel().Rows()->Records().first();
    EXPECT_EQ(event.id, QString::number(RankingService::OpenEvent));
    Click("result" + event.id);
    EXPECT_TRUE(Shows("رویداد انتخاب شد: " + event.title));
    EXPECT_FALSE(FindShown("officialRows"));
    Look("create-room-official");

    // Another kind of room needs no event.
    Click("configureKind");
    Settle();
    Bridge().Select(false);
    Frames(1);
    EXPECT_FALSE(FindShown("officialRows"));
}

TEST_F(OfficialPanelTest, GoesOnAfterAPageWithoutAnEvent) {
    Desk().SetFault("official-scopes", Fault::Refused("Ok", {{"creatorUserId", ServerAccount().profile.ID},
                                                             {"serverId", Bridge().ServerId},
                                                             {"options", Json::array()},
                                                             {"hasMore", true}}));
    Tap("newRoom");
    Tap("officialRoom");
    Tap("بیشتر");
    Settle();
    EXPECT_EQ(Desk().CountOf("official-scopes"), 2);
    EXPECT_EQ(Count(), 0) << "the first page would have had an event";
}

TEST_F(OfficialPanelTest, PagesTheRankingAndTheWinnersOfAGame) {
    Desk().SetFault("official-status", Fault::Dropped());
    OpenResult(QUuid::createUuid());
    EXPECT_EQ(Count(), OfficialApi::PageSize);
    EXPECT_EQ(Bridge().Client.Count(), 1) << "the ranking does not wait for the game's status";
    Do("more");
    EXPECT_EQ(Count(), 2 * OfficialApi::PageSize);
    Expect("that nobody knows the game", [&] { return Panel().summary.startsWith("وضعیت دقیق این بازی"); });
    Look("official-ranking");
    const QList<Results::ResultRow>& rows = Panel().Rows()->Records();
    EXPECT_EQ(rows.last().rank, QString::number(rows.size()));

    Https().KeepRequests();
    Do("officialTab1");
    Look("official-winners");
    EXPECT_TRUE(rows.first().detail.contains("جایزهٔ رویداد ثبت شده"));
    while (Panel().Pages()->CanLoadMore())
        Panel().Pages()->LoadMore(), Settle();
    EXPECT_GT(Count(), OfficialApi::PageSize);
    EXPECT_EQ(Https().Requests("competitive").size(), 1) << "all winners came at once";
}

} // namespace
} // namespace Dravelin::Competitions
