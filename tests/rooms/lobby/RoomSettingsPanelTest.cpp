#include "interaction/settings/NewScenarioRoomSettingsPanel.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "localserver/scenarios/settings/RoomSettings.h"
#include "net/RoomConnection.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

const QString Challenge = "timing.challengeMs";

class RoomSettingsPanel : public LobbyTest {
public:
    void Open(int scenario = 9) {
        room.SitDown({.scenario = scenario, .isOwn = true});
        ClickAndSettle("roomSettingsButton");
    }
    void ClickAndSettle(const QString& element) {
        Click(element);
        room.Settle();
    }
    int ChallengeTime() const { return room.Room().Plan().clocks.timeChalenge; }
};

TEST_F(RoomSettingsPanel, TheOwnerGivesTheRoomValuesOfItsOwn) {
    DeliverArt();
    Open();
    Look("room-settings");
    EXPECT_FALSE(FindShown("value " + Challenge)->isEnabled());
    Click("own " + Challenge);
    for (const QString wrong : {"0.5", "1.2345", "x"}) {
        Fill("value " + Challenge, wrong);
        EXPECT_EQ(textOf(FindShown("value " + Challenge)), wrong);
        EXPECT_FALSE(FindShown("saveSettings")->isEnabled());
    }
    Look("room-settings-invalid");
    Fill("value " + Challenge, "۴۵٫۵");
    Click("own rules.playerReports");
    Click("rule rules.playerReports");
    ClickAndSettle("saveSettings");
    EXPECT_EQ(ChallengeTime(), 45'500);
    EXPECT_FALSE(Local::RoomSettings::Of(room.Room()).Rule("rules.playerReports"));
    EXPECT_EQ(textOf(FindShown("value " + Challenge)), "45.5");
    Look("room-settings-saved");

    Click("own " + Challenge);
    EXPECT_EQ(textOf(FindShown("value " + Challenge)), "20");
    Key(Qt::Key_Back);
    Look("room-lobby-own");
    ClickAndSettle("roomSettingsButton");
    EXPECT_EQ(textOf(FindShown("value " + Challenge)), "45.5") << "closing drops what was not sent";
}

TEST_F(RoomSettingsPanel, APresetIsKeptForTheAccountAndSentAtOnce) {
    Open();
    ClickAndSettle("loadPreset");
    EXPECT_TRUE(Shows("برای این سناریو تنظیم ذخیره شده ندارید."));
    Click("own " + Challenge);
    Fill("value " + Challenge, "7");
    Network().neighbours.scenarios->RequestScenarioDetails(9);
    room.Settle();
    EXPECT_EQ(textOf(FindShown("value " + Challenge)), "7") << "late details cost nothing that was typed";
    Click("savePreset");
    EXPECT_EQ(ChallengeTime(), 20'000);

    Click("own " + Challenge);
    ClickAndSettle("loadPreset");
    EXPECT_EQ(ChallengeTime(), 7'000);
}

TEST_F(RoomSettingsPanel, NothingCanBeChangedUntilTheRoomHasAnswered) {
    Open();
    Click("own " + Challenge);
    Fill("value " + Challenge, "7");
    room.roomAnswers = false;
    ClickAndSettle("saveSettings");
    for (const QString& button : {"own " + Challenge, QString("saveSettings"), QString("loadPreset")})
        EXPECT_FALSE(FindShown(button)->isEnabled());

    room.Push("eid^");
    EXPECT_TRUE(Shows("تنظیمات پذیرفته نشد"));
    EXPECT_EQ(textOf(FindShown("value " + Challenge)), "7");
    EXPECT_TRUE(FindShown("saveSettings")->isEnabled());

    Click("saveSettings");
    Key(Qt::Key_Back);
    room.Push("eid^");
    Click("roomSettingsButton");
    EXPECT_EQ(textOf(FindShown("value " + Challenge)), "20") << "refused after the page was closed";
}

TEST_F(RoomSettingsPanel, WhoeverMayChangeThemAgainIsNotToldOtherwise) {
    Open();
    QString& creator = Network().roomConnection->roomDetail.CreatorUsername;
    const QString owner = std::exchange(creator, "another");
    Frames();
    EXPECT_TRUE(Shows("فقط برای سازندهٔ اتاق"));
    creator = owner;
    Frames();
    EXPECT_FALSE(Shows("فقط برای سازندهٔ اتاق"));
}

TEST_F(RoomSettingsPanel, TheSettingsFollowTheRoomsScenario) {
    DeliverArt();
    for (const bool isStrict : {false, true}) {
        Games().isStrict = isStrict;
        room.OpenLobby();
        Open(GameMode::Takavar);
        EXPECT_TRUE(Shows("تفنگدار"));
        EXPECT_FALSE(FindShown("own limits.inquiry"));
        Click("own " + Challenge);
        Fill("value " + Challenge, "7");
        ClickAndSettle("saveSettings");
        Key(Qt::Key_Back);

        Click("manageRoom");
        Click("تغییر سناریو");
        ClickAndSettle("scenario18");
        Look("room-scenarios");
        ClickAndSettle("changeScenario");
        EXPECT_TRUE(Shows("زیو"));
        ClickAndSettle("roomSettingsButton");
        EXPECT_TRUE(FindShown("own limits.inquiry"));
        EXPECT_EQ(textOf(FindShown("value " + Challenge)), "7");

        PlayGame();
        EXPECT_FALSE(FindShown("saveSettings"));
        Network().LeftRoom();
        room.Settle();
    }
}

TEST_F(RoomSettingsPanel, OnlyTheOwnerHasThem) {
    room.SitDown({.scenario = 9});
    EXPECT_TRUE(Shows("متخصص"));
    EXPECT_FALSE(FindShown("roomSettingsButton"));
    Network().LeftRoom();
    room.OpenRoom({.scenario = 9, .isOwn = true});
    room.Enter();
    Look("room-lobby-unseated");
    EXPECT_TRUE(FindShown("roomSettingsButton"));
}

} // namespace
} // namespace Dravelin::NewScenariosClient
