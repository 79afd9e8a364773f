/*
 * Speaks the text protocol to the lobby and to a room to check how scenarios are listed and how
 * room settings change. A question "icp" is answered by "icr" with encoded capabilities, "isc"
 * carries a settings snapshot in both directions, and "csn" switches the room's scenario. The
 * fixture fills the scenario table first; the tests then send messages as guests and compare the
 * decoded answers, and in one case also the room's own plan.
 */
#include "localserver/scenarios/settings/ScenarioService.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/scenarios/settings/RoomSettings.h"
#include "localserver/service/Services.h"
#include "protocol/interaction/InteractionCodec.h"
#include "tests/support/core/CoreTest.h"
#include "tests/support/guest/Guest.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;
using testing::IsEmpty;

using Settings = InteractionRoomSettingsSnapshot;

// No game is started in these tests, so the services that play one are left out.
struct Servers : Services {
    Servers() : Services({}) {
        Add<GameServers>();
        Add<ScenarioService>();
    }
};

// Takes the latest message and drops only its command: "isc^a^b" gives "a^b". The list must not be
// empty.
QString Payload(const QStringList& heard) {
    return heard.last().section('^', 1);
}

class ScenarioServiceTest : public CoreTest {
public:
    ScenarioServiceTest() {
        // Filled before a test opens a room or asks the lobby. Only the ids after Masson get the
        // third value.
        games.scenarios = {{GameMode::Takavar, {12, {}}}, {GameMode::Masson, {12, {}}}};
        for (int id = GameMode::Masson + 1; id <= GameMode::LastNewer; ++id)
            games.scenarios[id] = {12, {}, true};
    }

    Room& OpenRoom(int scenario) {
        return games.OpenRoom({.record = {.name = "r", .CreatorUsername = "owner", .SenarioIndex = scenario}});
    }
    InteractionCapabilityResponse Ask(Guest& guest, const QString& question) {
        guest.Say(question);
        return InteractionCodec::DecodeCapabilities(Payload(guest.Hear("icr^")));
    }
    Settings HearSettings(Guest& guest) { return Settings::Decode(Payload(guest.Hear("isc^"))); }
    // Creates the account as well, so each test signs a name in once.
    std::unique_ptr<Guest> SignIn(const QString& name, int port) {
        auto guest = std::make_unique<Guest>(*this, port);
        guest->Say("ath^" + name + '^' +
                   servers.Accounts().IssueToken(servers.Accounts().Create(name, "secret", name)) + "^device^100");
        guest->Hear("are^1");
        return guest;
    }

    Servers servers;
    GameServers& games = servers.Get<GameServers>();
};

TEST_F(ScenarioServiceTest, TheLobbyListsThemAndTellsTheDetailsOfEachWhenAsked) {
    for (const bool isStrict : {false, true}) {
        games.isStrict = isStrict;
        // The lobby is asked without signing in first.
        Guest guest(*this, games.LobbyServer().Port());
        InteractionCapabilityResponse answer = Ask(guest, "icp^1");
        EXPECT_EQ(answer.Scenarios.size(), 9) << "neither the classic game of number 8 nor 18";
        // The list leaves the settings out; they come only when one scenario is asked for by its
        // id.
        EXPECT_FALSE(answer.Scenarios[0].RoomSettings);
        answer = Ask(guest, "icp^2");
        EXPECT_EQ(answer.Scenarios.size(), 10);
        EXPECT_EQ(answer.Supports(Feature::PreciseTimes), !isStrict);

        for (const int id : {int(GameMode::Takavar), 18}) {
            answer = Ask(guest, QString("icp^2^%1").arg(id));
            EXPECT_EQ(answer.SettingsOnly, id == GameMode::Takavar);
            ASSERT_EQ(answer.Scenarios.size(), 1);
            EXPECT_TRUE(answer.Scenarios[0].RoomSettings->contains("timing.talkMs"));
        }
        // Version 2 was just told about 18, but version 1 is refused. Only a server that is not
        // strict repeats the requested id in its refusal.
        answer = Ask(guest, "icp^1^18");
        EXPECT_FALSE(answer.Accepted);
        EXPECT_EQ(answer.RequestedScenarioId.has_value(), !isStrict);
    }
}

TEST_F(ScenarioServiceTest, ARoomTellsItsSettingsAndLetsItsOwnerChangeThem) {
    Room& room = OpenRoom(9);
    const auto owner = SignIn("owner", room.Port());
    const auto stranger = SignIn("stranger", room.Port());
    EXPECT_EQ(Ask(*owner, "icp^1").Scenarios.size(), 1);
    // Before any change the snapshot holds nothing but the scenario id, with no numbers or rules.
    EXPECT_EQ(HearSettings(*owner), (Settings{.ScenarioId = 9}));

    // 45'500 is no whole number of seconds and 0 is a real value, so rounding, or taking zero for
    // absent, would show.
    const Settings wanted{.ScenarioId = 9,
                          .Numbers = {{"timing.talkMs", 45'500}, {"limits.rangerShots", 0}},
                          .Rules = {{"rules.playerReports", false}}};
    const auto change = [](const Settings& settings) { return "isc^" + settings.Encode(); };
    // The stranger is turned away with "acb", whereas the owner's bad settings below get "eid".
    stranger->Say(change(wanted));
    stranger->Hear("acb^");
    // Each is wrong in one way: a scenario that is not the room's, an unknown key, and two values
    // that are not allowed.
    for (const Settings& refused : {Settings{.ScenarioId = 10}, Settings{.ScenarioId = 9, .Numbers = {{"gone", 1}}},
                                    Settings{.ScenarioId = 9, .Numbers = {{"timing.talkMs", 1}}},
                                    Settings{.ScenarioId = 9, .Numbers = {{"voting.reportPercent", 70}}}}) {
        owner->Say(change(refused));
        owner->Hear("eid^");
    }
    owner->Say("isc^rubbish");
    owner->Hear("eid^");

    // The accepted change reaches both guests. Being equal to wanted, it also shows that nothing
    // from the refused attempts was kept.
    owner->Say(change(wanted));
    for (Guest* guest : {owner.get(), stranger.get()})
        EXPECT_EQ(HearSettings(*guest), wanted);
    EXPECT_EQ(room.Plan().clocks.timeTurnNormal, 45'500);
    EXPECT_EQ(RoomSettings::Of(room).Number("limits.rangerShots"), 0);
}

TEST_F(ScenarioServiceTest, AnotherScenarioKeepsTheClocksOnly) {
    Room& room = OpenRoom(9);
    const auto owner = SignIn("owner", room.Port());
    // One clock and one limit, to tell apart what survives the change of scenario.
    const Settings ofNine{.ScenarioId = 9, .Numbers = {{"timing.talkMs", 9'000}, {"limits.rangerShots", 0}}};
    owner->Say("isc^" + ofNine.Encode());
    EXPECT_EQ(HearSettings(*owner), ofNine);

    owner->Say("csn^0");
    owner->Hear("csn^0");
    // After the switch the room lists no scenario, refuses 9 because it no longer plays it, and
    // answers for 0 with settings only.
    EXPECT_THAT(Ask(*owner, "icp^1").Scenarios, IsEmpty());
    EXPECT_FALSE(Ask(*owner, "icp^1^9").Accepted);
    EXPECT_TRUE(Ask(*owner, "icp^1^0").SettingsOnly);
    // The talk time of 9'000 is carried over to scenario 0, while limits.rangerShots is dropped.
    EXPECT_EQ(HearSettings(*owner), (Settings{.ScenarioId = 0, .Numbers = {{"timing.talkMs", 9'000}}}));
}

} // namespace
} // namespace Dravelin::Local
