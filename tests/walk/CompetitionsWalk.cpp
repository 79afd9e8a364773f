#include "competitions/lobby/PublicLobbyBridge.h"
#include "competitions/official/OfficialApi.h"
#include "competitions/official/OfficialPanel.h"
#include "competitions/prizes/PublicLobbyPanel.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/competitions/PrizeLedger.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "rooms/create/CreatRoomManager.h"
#include "tests/support/walk/GameClient.h"

namespace Dravelin {
namespace {

using Fault = Local::CompetitionDesk::Fault;

class CompetitionsWalk : public GameClient {
public:
    static constexpr int StartingGems = 10'000;

    CompetitionsWalk() { ServerAccount().profile.Gem = StartingGems; }

    Local::Room& Own() { return *Games().Rooms().last(); }
    int Gems() { return ServerAccount().profile.Gem; }

    void OpenCreatePage() {
        Tap("newRoom");
        Reach("publicRoom");
        Expect("what a competition needs", [&] {
            return FindShown("publicRoom")->isEnabled() && CreatRoomManager::instance->ChosenName() &&
                   !Competitions::RoomCreation::PlayerCounts(Seats::PlayerCount).isEmpty();
        });
    }
    /// Presses the button of the prize window, and waits for what comes of it.
    void Press(const QString& button) {
        Click(button);
        Expect("the answer", [&] { return !Find<Competitions::PublicLobbyPanel>()->working; });
    }
    /// A control of one prize.
    QQuickItem* Of(int rank, const QString& name) {
        return Reach("prize" + QString::number(rank))->findChild<QQuickItem*>(name);
    }
    void EnterOwnRoom() {
        driver.Use(Own());
        Tap(Button("connectRoom", Own()));
        Tap("joinRoom");
        Expect("a seat", [] { return Network().isJoined(); });
        driver.Settle();
    }
};

TEST_F(CompetitionsWalk, APrizeRoomIsMadeEditedAndCancelled) {
    LaunchToRoomList();
    OpenCreatePage();
    Look("competitions-01-kinds");

    Click("publicRoom");
    Reach("lobbyPrimary");
    Fill("prizeDiamonds", "1600");
    Click("addPrize");
    Click(Of(2, "prizeType"));
    Click(Of(2, "prizeType"));
    Click(Of(2, "prizeCard"));
    Reach("cardList");
    Look("competitions-02-cards");
    Press("nextCards");
    Click("card125");
    Look("competitions-03-prizes");
    Press("lobbyPrimary");
    Look("competitions-04-price");
    Click("lobbyPrimary");
    const int pool = textOf(Reach("totalPrice")).toInt();
    EXPECT_GT(pool, 1600);
    Look("competitions-05-chosen");

    // The room is made, and nobody says so.
    auto& desk = servers->Get<Local::CompetitionDesk>();
    desk.SetFault("create", Fault::Lost());
    Click("createRoom");
    Reach("cancelCompetition");
    PassNotice();
    Look("competitions-06-pending");
    EXPECT_EQ(Gems(), StartingGems - pool);
    Press("lobbyPrimary");
    Look("competitions-07-settled");
    Key(Qt::Key_Back);
    EXPECT_EQ(desk.CountOf("create"), 1);

    EnterOwnRoom();
    Tap("roomPrizes");
    Reach("cancelCompetition");
    Look("competitions-08-room");
    Fill("prizeDiamonds", "2000");
    Press("lobbyPrimary");
    Look("competitions-09-difference");
    Press("lobbyPrimary");
    EXPECT_EQ(Gems(), StartingGems - pool - 400);
    Click("cancelCompetition");
    Look("competitions-10-cancel");
    Click("cancelCompetition");
    Expect("the refund", [&] { return Gems() == StartingGems; });
    EXPECT_TRUE(Games().Rooms().isEmpty());
    Reach("newRoom");
}

TEST_F(CompetitionsWalk, ATieIsJudgedAndTheAwardsAreRead) {
    LaunchToRoomList();
    OpenCreatePage();
    Click("publicRoom");
    Reach("lobbyPrimary");
    Fill("prizeDiamonds", "1500");
    Click("lobbyTie");
    Press("lobbyPrimary");
    Click("lobbyPrimary");
    Tap("createRoom");
    ExpectText("اتاق رقابت عمومی ساخته شد.");
    PassNotice();
    EnterOwnRoom();
    Own().Move(*Own().MemberNamed(ServerAccount().profile.Username), Seats::FirstModerator);
    driver.Settle();
    Tap("startGame");
    Tap("yes");
    WatchUntil("the judging", [&] { return FindShown("finalizeJudging"); });
    Expect("the players' names", [&] { return FindShown("finalizeJudging")->isEnabled(); });
    Look("competitions-11-judging");
    const Local::Preparation& competition =
        *servers->Get<Local::PrizeLedger>().Find(driver.Room().Record().roomIdentity);
    const int winner = competition.contest->Ties(1).first().last().userId;
    Click("rate" + QString::number(winner));
    Look("competitions-12-rated");
    Click("finalizeJudging");
    Expect("the end of the judging", [&] { return !FindShown("finalizeJudging"); });
    Tap("result-1");
    Reach("award1");
    Look("competitions-13-awards");
    ExpectText("جوایز نهایی شده‌اند.");
    Look("competitions-14-settled");
    EXPECT_EQ(competition.contest->ranking.first().userId, winner);
    Tap("openJudging");
    Reach("finalizeJudging");
    Advance(5, 0.25);
    driver.Settle();
    EXPECT_TRUE(FindShown("finalizeJudging")) << "the judge reads his sheet again for as long as he likes";
}

TEST_F(CompetitionsWalk, AnOfficialRoomIsMadeAndItsRankingPaged) {
    LaunchToRoomList();
    OpenCreatePage();
    Click("officialRoom");
    Reach("result42");
    Look("competitions-20-events");
    Click("result42");
    Tap("createRoom");
    ExpectText("اتاق رقابت رسمی ساخته شد.");
    PassNotice();
    EXPECT_EQ(Gems(), StartingGems);
    EnterOwnRoom();
    Tap("roomEvent");
    const QAbstractItemModel& places = *Find<Competitions::OfficialPanel>()->Rows();
    Expect("the first page", [&] { return Reach("more")->isEnabled(); });
    Click("more");
    Expect("the second page", [&] { return places.rowCount() > Competitions::OfficialApi::PageSize; });
    Look("competitions-21-ranking");
    Click("officialTab1");
    Expect("the winners", [&] { return FindShown("officialTab1")->isEnabled(); });
    Look("competitions-22-winners");
}

} // namespace
} // namespace Dravelin
