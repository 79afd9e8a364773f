#include "competitions/lobby/PublicLobbyBridge.h"
#include "competitions/prizes/PublicLobbyPanel.h"
#include "localserver/backend/SampleData.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "rooms/create/CreatRoomManager.h"
#include "tests/support/walk/RoomsClient.h"
#include "tests/support/walk/SecondClient.h"

namespace Dravelin::Competitions {
namespace {

using Fault = Local::CompetitionDesk::Fault;

constexpr int StartingGems = 10'000;
constexpr int Pool = 2000;
constexpr int LargerPool = 3000;

/// What the client that dies is to do.
struct Errand {
    QString operation;
    /// The room whose competition is edited or cancelled.
    QUuid room;
    QUuid preparation;

    RECORD(operation, room, preparation)
};

class CompetitionPayer : public RoomsClient {
public:
    static PublicLobbyBridge& Bridge() { return *PublicLobbyBridge::Active; }

    /// Without `driver`, which knows only this process's servers.
    void EnterLobby() {
        Tap("rooms");
        Tap("enterServer:" + Local::SampleData::Servers(0, 0).first().ServerName);
        Reach("newRoom");
        Expect("what the lobby offers", [] { return Bridge().ServerId > 0; });
    }
    void PressCreate(bool isOfficial) {
        Tap("newRoom");
        Reach("createRoom");
        Expect("the room's definition", [] {
            return CreatRoomManager::instance->ChosenName() &&
                   !RoomCreation::PlayerCounts(Seats::PlayerCount).isEmpty();
        });
        if (isOfficial) {
            Click("officialRoom");
            Tap("result42");
        } else {
            Click("publicRoom");
            Await(Bridge().Creation.Quote(Prizes(Pool)));
            Bridge().Window().Close();
        }
        Tap("createRoom");
    }
    static PublicPrizeDraft Prizes(int gems) { return {.Prizes = {{.Diamonds = gems}}}; }
};

/// No test by itself: the client that `DyingPayer` starts and ends.
TEST_F(CompetitionPayer, DISABLED_Pay) {
    const auto errand = FromJson<Errand>(SecondClient::TakeOver(*this));
    Launch();
    ReachMainPage();
    EnterLobby();
    if (errand.operation == "cancel-preparation") {
        Forget(Bridge().Money.CancelLobby(errand.preparation));
    } else if (errand.operation == "edit-commit") {
        const Json snapshot = Await(Bridge().Client.Ask("prizes", Json::object(), errand.room));
        const Json quote = Await(Bridge().Money.EditQuote(errand.room, snapshot, Prizes(LargerPool)));
        Forget(Bridge().Money.CommitEdit(errand.room, errand.preparation, snapshot, quote.at("quoteId")));
    } else {
        PressCreate(errand.operation == "official-create");
    }
    EXPECT_TRUE(WaitFor([] { return false; })) << "It was to be killed.";
}

struct Death {
    const char* operation;
    /// Without one the answer is on its way, or has arrived.
    std::optional<Fault> fault;
    int gems;
};

class DyingPayer : public CompetitionPayer, public testing::WithParamInterface<Death> {
public:
    int Gems() { return ServerAccount().profile.Gem; }
};

INSTANTIATE_TEST_SUITE_P(Competitions, DyingPayer,
                         testing::Values(Death{"create", Fault::Dropped(), StartingGems},
                                         Death{"edit-commit", Fault::Lost(), StartingGems - LargerPool},
                                         Death{"cancel-preparation", {}, StartingGems},
                                         Death{"official-create", Fault::Lost(), StartingGems}),
                         [](const auto& death) { return QString(death.param.operation).remove('-').toStdString(); });

TEST_P(DyingPayer, FindsItsOperationAgainAndSettlesIt) {
    const auto& [operation, fault, gems] = GetParam();
    auto& desk = servers->Get<Local::CompetitionDesk>();
    ServerAccount().profile.Gem = StartingGems;
    Errand errand{.operation = operation};
    LaunchToMainPage();
    if (QString(operation) == "edit-commit" || QString(operation) == "cancel-preparation") {
        EnterLobby();
        PressCreate(false);
        Expect("the room", [&] { return !Games().Rooms().isEmpty() && !Bridge().isKindLocked; });
        errand.room = Games().Rooms().first()->Record().roomIdentity;
        const Json info = Await(Bridge().Client.Ask("info", Json::object(), errand.room));
        errand.preparation = FromJson<QUuid>(info.at("preparationId"));
    }
    Restart();

    if (fault)
        desk.SetFault(operation, *fault);
    SecondClient payer(*this, "CompetitionPayer.DISABLED_Pay", ToJson(errand));
    payer.AwaitDeath([&] { return desk.CountOf(operation) > 0; });
    EXPECT_EQ(Gems(), gems);

    Restart();
    Launch();
    ReachMainPage();
    EnterLobby();
    EXPECT_TRUE(Bridge().isKindLocked || !fault);
    if (Bridge().Official.HasPending())
        Expect("the official room", [] { return !Bridge().Official.HasPending(); });
    else if (!Await(Bridge().Money.CheckPending()).at("done").get<bool>())
        Await(Bridge().Money.CancelPendingCreation());
    EXPECT_FALSE(Bridge().isKindLocked);
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(desk.CountOf(operation), 1);
}

} // namespace
} // namespace Dravelin::Competitions
