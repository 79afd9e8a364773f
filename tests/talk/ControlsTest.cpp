#include "core/Files.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "localserver/voice/VoiceService.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/controls/ReportRecorder.h"
#include "talk/controls/SharedVoiceUserSettings.h"
#include "talk/controls/VoipLimiter.h"
#include "talk/room/MicrophoneRight.h"
#include "talk/room/RoomMicrophoneStateSync.h"
#include "tests/support/board/BoardTest.h"
#include "ui/Toast.h"
#include "voice/devices/SharedVoiceLegacyHooks.h"

#include <QDir>

namespace Dravelin {
namespace {

class VoiceControlsTest : public BoardTest {
public:
    VoiceControlsTest()
        : BoardTest(R"(
        ResultsPage {}
        Item {
            opacity: 0
            SharedVoiceSettingsPanel { toggleAutoGainDefault: gain; hardwareOn: hardware }
            SwitchToggle { id: gain; objectName: "gain" }
            SwitchToggle { id: hardware; objectName: "hardware" }
        })") {
        // Here a minute passes in a moment, in which the voice's thread may not get to send anything.
        servers->Get<Local::VoiceService>().faults.endpointTimeout = std::chrono::hours(1);
    }

    static bool IsOpen() { return ZVoip::instance->Activated; }
    /// What the player sees of the microphone, which button and card must agree on.
    LobbyItem::Microphone Microphone() const {
        const auto microphone = LobbyItem::Microphone(MicrophoneRight::instance->microphone);
        EXPECT_EQ(FindShown("btnMic")->isEnabled(), microphone != LobbyItem::Locked);
        if (const LobbyItem* card = ZVoip::CardOf(Network().MyIdInRoom())) {
            EXPECT_EQ(card->microphone, microphone);
            EXPECT_EQ(isShown(card->imgSpeak), microphone == LobbyItem::Open);
        }
        return microphone;
    }
    Local::Room& OpenOlderRoom() {
        return servers->Get<Local::GameServers>().OpenRoom(
            {.record = {.name = "older", .MaxUser = 10}, .hasOlderVoice = true});
    }
    void Open() {
        Click("btnMic");
        ASSERT_TRUE(WaitFor(IsOpen));
    }
};

TEST_F(VoiceControlsTest, InTheLobbyWhoeverHasASeatMaySpeakUntilTheRoomSaysOtherwise) {
    DeliverArt();
    room.OpenRoom({.simulated = 14});
    room.Enter();
    EXPECT_EQ(Microphone(), LobbyItem::Locked);
    Look("voice-no-seat");
    Click("joinRoom");
    room.Settle();
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
    Look("voice-closed");

    const QString own = QString::number(Network().MyIdInRoom());
    using Step = std::pair<QString, QString>;
    for (const auto& [taken, given] : {Step("mcd^" + own, "mca^" + own), Step("lkm^True", "lkm^False")}) {
        Open();
        room.Push({"mcd^2", "lkm^False"});
        EXPECT_EQ(Microphone(), LobbyItem::Open);
        room.Push(taken);
        EXPECT_EQ(Microphone(), LobbyItem::Locked);
        room.Push(given);
        EXPECT_EQ(Microphone(), LobbyItem::Closed);
    }
}

TEST_F(VoiceControlsTest, AMicrophoneThatStartsSlowlyDoesNotLookClosedMeanwhile) {
    DeliverArt();
    room.SitDown();
    phone->voice->startStatus = ScriptedVoiceDevices::Status::Pending;
    Click("btnMic");
    Advance(3);
    EXPECT_TRUE(Shows("در حال باز شدن"));
    Look("voice-opening");
    phone->voice->startStatus = ScriptedVoiceDevices::Status::Done;
    ASSERT_TRUE(RunUntil(IsOpen));
    Frames();
    EXPECT_FALSE(Shows("در حال باز شدن"));
}

TEST_F(VoiceControlsTest, ALockedRoomStillHearsItsOwnerAndModerators) {
    room.SitDown({.isOwn = true});
    room.Push("lkm^True");
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
}

TEST_F(VoiceControlsTest, InAGameAPlayerSpeaksInTheOwnTurn) {
    Play();
    EXPECT_EQ(Microphone(), LobbyItem::Locked);
    room.Push("mca^2");
    EXPECT_EQ(Microphone(), LobbyItem::Open) << "by day it opens by itself";
    room.Push("mcd^2");
    EXPECT_EQ(Microphone(), LobbyItem::Locked);

    // Night and right arrive at once.
    RoomEvents& events = *Network().roomEvents;
    Board().Do(MessageGameType::SetTimeGame, {"3"});
    emit events.microphoneRightChanged(2, true);
    Frames();
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
    Open();
    room.Cut();
    EXPECT_EQ(Microphone(), LobbyItem::Locked);
    room.Reconnect();
    EXPECT_EQ(Microphone(), LobbyItem::Locked);

    GameState::instance->autoMic = false;
    Receive({"stt`1"});
    room.Push("mca^2");
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
    room.Push("mcd^2");
    Receive({"win`0", "awd`[]"});
    Frames();
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
    Look("voice-results");
}

TEST_F(VoiceControlsTest, AModeratorStartsTheGameWithTheRight) {
    Play({.ownSeat = 16});
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
}

TEST_F(VoiceControlsTest, ANewPhaseBringsAVoiceSessionForItsOwnAudience) {
    Play();
    Receive({"stt`1"});
    Advance(1);
    room.TakeSent();
    Receive({"stt`3"});
    Advance(2);
    room.Settle();
    EXPECT_TRUE(room.TakeSent().contains("vcs^renew"));
}

TEST_F(VoiceControlsTest, WhoeverStreamsFromBesideTheTableDoesNotHearTheNight) {
    Play({.ownSeat = 16});
    GameState::instance->StreamMode = true;
    const auto hasLogged = [&](const char* last) { return LogLines().filter("The table is").join("").endsWith(last); };
    const auto sleep = [&] {
        Receive({"stt`3"});
        EXPECT_TRUE(RunUntil([&] { return hasLogged("silenced: the night"); }));
        Receive({"stt`1"});
        EXPECT_TRUE(RunUntil([&] { return hasLogged("let through."); }));
    };
    sleep();
    RoomConnection& own = *Network().roomConnection;
    own.isJoinned = false;
    own.MyIDInRoom = Seats::None;
    own.MyViewerId = Seats::FirstViewer;
    sleep();
}

TEST_F(VoiceControlsTest, ANewerScenarioDecidesByItsOwnState) {
    Play();
    Network().gameMode = GameMode::FirstNewer;
    room.Push("mca^2");
    EXPECT_EQ(Microphone(), LobbyItem::Open) << "its number alone does not make a game newer";
    room.Push("mcd^2");
    Network().neighbours.scenarios = std::make_shared<ScenarioNeighbour>();
    Network().roomConnection->InteractionProtocol = true;
    room.Push("mca^2");
    EXPECT_EQ(Microphone(), LobbyItem::Locked);
    MicrophoneRight::instance->SetMicrophonePermission(true);
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
}

TEST_F(VoiceControlsTest, TheQuotaClosesTheMicrophoneAndFreesItOnceRefilled) {
    room.SitDown();
    const auto& quota = *Find<VoipLimiter>();
    Open();
    Advance(19);
    EXPECT_EQ(Microphone(), LobbyItem::Open);
    Advance(1);
    EXPECT_EQ(Microphone(), LobbyItem::Locked);
    EXPECT_TRUE(Shows("تا پر شدن نوار"));
    Look("voice-quota");
    Advance(5);
    EXPECT_EQ(Microphone(), LobbyItem::Locked);
    Advance(1);
    EXPECT_EQ(Microphone(), LobbyItem::Closed);

    Open();
    Advance(5);
    Click("btnMic");
    EXPECT_NEAR(quota.scale, 0.75, 0.02);
    EXPECT_EQ(Microphone(), LobbyItem::Locked);
    room.Push("mcd^3");
    Advance(2);
    EXPECT_EQ(quota.scale, 1);
    EXPECT_EQ(Microphone(), LobbyItem::Locked) << "a refill gives no right back";
    room.Push("mca^3");
    EXPECT_EQ(Microphone(), LobbyItem::Closed);
}

TEST_F(VoiceControlsTest, AMicrophoneThatIsAboutToReopenIsNotClosedForTheQuota) {
    room.SitDown();
    Open();
    Advance(5);
    for (const char* audience : {"everybody", "some"})
        ClientVoice::SharedVoiceClientController::ObserveAudience(audience);
    ASSERT_TRUE(WaitFor([] { return !IsOpen(); }));
    Frames(3);
    EXPECT_NE(Microphone(), LobbyItem::Locked);
    EXPECT_TRUE(WaitFor(IsOpen));
}

TEST_F(VoiceControlsTest, AGameMayTellByItsStateWhoSpeaks) {
    room.SitDown();
    room.Push("mco^1");
    ClientVoice::RoomMicrophoneStateSync::ApplyPlayerIndicators(*Network().roomConnection, 0b101);
    for (int seat = 0; seat < 3; ++seat) {
        EXPECT_EQ(isShown(Card(seat).imgSpeak), seat != 1);
        EXPECT_EQ(Network().MemberAt(seat)->IsMicOpen, seat != 1);
    }
}

TEST_F(VoiceControlsTest, AVoiceThatHasFailedSaysSoUntilThePlayerConnectsAgain) {
    DeliverArt();
    Play();
    const auto& voice = *ClientVoice::SharedVoiceClientController::active;
    ASSERT_TRUE(RunUntil([&] { return voice.IsRegistered(); }));
    const QString offer = "بلندگو را بزنید";
    bool& isRelaySilent = servers->Get<Local::VoiceService>().faults.isSilent;
    const std::pair<const char*, Action> failures[] = {
        {"refused", [&] { room.Push(R"(vcs^{"version":1,"status":"unauthorized"})"); }},
        {"ended", [&] { room.Push(R"(vcs^{"version":1,"status":"revoked"})"); }},
        {"no relay", [&] { isRelaySilent = true; }},
    };
    for (const auto& [how, fail] : failures) {
        SCOPED_TRACE(how);
        EXPECT_FALSE(Shows(offer));
        fail();
        ASSERT_TRUE(RunUntil([&] { return Shows(offer); }));
        Look("voice-down");
        isRelaySilent = false;
        const bool isLoud = SharedVoiceLegacyHooks::Speaker();
        Click("btnSpeaker");
        ASSERT_TRUE(RunUntil([&] { return voice.IsRegistered(); }));
        Frames(2);
        EXPECT_FALSE(Shows(offer));
        EXPECT_EQ(SharedVoiceLegacyHooks::Speaker(), isLoud);
    }
    room.Push("vcp^{}");
    Advance(5);
    EXPECT_TRUE(Shows("نسخهٔ سیستم صوت سرور با این کلاینت سازگار نیست."));
}

TEST_F(VoiceControlsTest, AnObserverHasNoQuota) {
    room.SignIn(2);
    room.SitDown();
    Open();
    Advance(60, 0.25);
    EXPECT_EQ(Microphone(), LobbyItem::Open);
}

TEST_F(VoiceControlsTest, TheGainIsThatOfTheVoiceInUse) {
    const auto& settings = ClientVoice::SharedVoiceUserSettings::Get();
    const QQuickItem* gain = findElement(stage->Scene(), "gain");
    EXPECT_TRUE(isChecked(findElement(stage->Scene(), "hardware")));
    room.SitDown();
    room.Push({"sbm^1^2", "sbm^0^3"});
    EXPECT_FALSE(isChecked(gain));
    room.Push("sbm^1^3");
    EXPECT_TRUE(isChecked(gain) && settings.SoftwareBoost() &&
                ClientVoice::SharedVoiceClientController::NewAdaptiveGainEnabled());
    Network().LeftRoom();

    room.Use(OpenOlderRoom());
    room.Enter();
    Frames();
    EXPECT_FALSE(isChecked(gain));
    UIManager::instance->SetAutoGain(true);
    UIManager::instance->SetAutoGain(false);
    EXPECT_TRUE(settings.SoftwareBoost());
    Network().LeftRoom();
    Frames();
    EXPECT_TRUE(isChecked(gain));

    // A lobby of the older voice, and then a room without a lobby.
    servers->Get<Local::GameServers>().LobbyServer().intercept = [](Local::Peer&, const QString& message) {
        return message.contains("vcp^");
    };
    room.OpenLobby();
    EXPECT_FALSE(isChecked(gain));
    Network().end();
    room.SitDown();
    room.Cut();
    Frames();
    EXPECT_TRUE(isChecked(gain));
}

TEST_F(VoiceControlsTest, AGainChosenBetweenTwoRoomsHoldsInTheNext) {
    using Controller = ClientVoice::SharedVoiceClientController;
    room.OpenRoom({});
    for (const bool isBoosted : {false, true, false}) {
        UIManager::instance->SetAutoGain(isBoosted);
        room.Enter();
        EXPECT_EQ(Controller::NewAdaptiveGainEnabled(), isBoosted);
        EXPECT_EQ(Controller::NewGainMultiplier(), isBoosted ? 1.3f : 1.1f);
        Network().LeftRoom();
    }
}

TEST_F(VoiceControlsTest, ARecordHoldsWhatWasHeardWhileItRan) {
    DeliverArt();
    Play();
    emit ZVoip::instance->heard(1, "early");
    Click("record");
    emit ZVoip::instance->heard(4, "first");
    Advance(3);
    emit ZVoip::instance->heard(1, "second");
    emit ZVoip::instance->heard(4, "third");
    Look("voice-recording");
    EXPECT_TRUE(Shows("57"));
    Advance(58, 0.25);

    const QDir folder(DataFolder());
    const QStringList files = folder.entryList({"*.drv"});
    ASSERT_EQ(files.size(), 1);
    EXPECT_TRUE(Shows("فایل\u2066" + files[0] + "\u2069 ذخیره شد"));
    const auto record = ReportRecorder::ReadFromFile(folder.filePath(files[0]));
    ASSERT_TRUE(record);
    EXPECT_EQ(record->roomName, "کافه نادری");
    EXPECT_EQ(record->recorderUsername, GameState::instance->CashUserData->Username);
    ASSERT_EQ(record->Tracks.size(), 2);
    EXPECT_EQ(record->Tracks[0].first, Network().MemberAt(4)->Username);
    EXPECT_EQ(record->Tracks[0].second.data.begin()->second, QByteArrayList{"first"});
    EXPECT_EQ(record->Tracks[0].second.data.rbegin()->second, QByteArrayList{"third"});
    EXPECT_EQ(record->Tracks[1].second.IdInRoom, 1);
}

TEST_F(VoiceControlsTest, ARecordIsPlayedInARoomOfTheOlderVoice) {
    room.Use(OpenOlderRoom());
    room.Room().SeatSimulated(Member(0));
    room.Enter();
    Network().JoinRoom(room.Room().Record().id, {});
    room.Settle();
    Frames();
    QByteArrayList heard;
    QObject::connect(ZVoip::instance, &ZVoip::heard, [&](int, const QByteArray& speech) { heard += speech; });
    const RecorderTrack track{.data = {{7, {"third"}}, {0, {"first", "second"}}}, .IdInRoom = 0};
    ReportRecorder::PlayRecorderModel(RecoderModel{.Tracks = {{"member0", track}}});
    EXPECT_TRUE(WaitFor([&] { return heard.size() == 3; }));
    EXPECT_EQ(heard, (QByteArrayList{"first", "second", "third"}));
    ReportRecorder::PlayRecorderModel(std::nullopt);
    EXPECT_TRUE(Shows("خطا در پخش"));
}

TEST_F(VoiceControlsTest, ARecordEndsWithTheRoomAndLeavesNothingOnAFullDisk) {
    ReportRecorder& recorder = *ReportRecorder::instance;
    recorder.DoRecord();
    EXPECT_TRUE(Shows("فقط در بازی یا لابی"));
    room.SitDown();
    recorder.DoRecord();
    recorder.StartRecord();
    EXPECT_TRUE(Shows("در حال ضبط می‌باشد!"));

    const QString folder = DataFolder();
    SetDataFolder("/dev/null");
    Network().LeftRoom();
    SetDataFolder(folder);
    EXPECT_FALSE(recorder.IsRecording);
    EXPECT_TRUE(Shows("ذخیره نشد"));
    EXPECT_TRUE(QDir(folder).entryList({"*.drv"}).isEmpty());
}

} // namespace
} // namespace Dravelin
