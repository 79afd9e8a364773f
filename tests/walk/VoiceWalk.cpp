#include "core/Files.h"
#include "localserver/rooms/Room.h"
#include "shell/UIManager.h"
#include "table/cards/LobbyItem.h"
#include "talk/controls/ReportRecorder.h"
#include "talk/room/MicrophoneRight.h"
#include "talk/room/ZVoip.h"
#include "tests/support/walk/GameClient.h"

#include <QDir>

namespace Dravelin {
namespace {

class VoiceWalk : public GameClient {
public:
    /// From the list into a room of simulated members, without a seat yet.
    void EnterLobby() {
        driver.Use(OpenRoom({.record = {.name = "کافه نادری"}}, 7));
        OpenRoomList();
        Tap(Button("connectRoom", driver.Room()));
        Reach("joinRoom");
        driver.Settle();
        Listen();
    }
    void Listen() {
        QObject::connect(ZVoip::instance, &ZVoip::heard, ZVoip::instance, [this](int seat) { heard += seat; });
    }
    static bool IsOpen() { return MicrophoneRight::instance->microphone == LobbyItem::Open; }
    static bool IsLocked() { return MicrophoneRight::instance->microphone == LobbyItem::Locked; }

    QSet<int> heard;
};

TEST_F(VoiceWalk, InTheLobbyOneTalksUntilTheQuotaIsUsedUp) {
    LaunchToMainPage();
    EnterLobby();
    EXPECT_TRUE(IsLocked());
    Tap("joinRoom");
    Expect("a free microphone", [] { return !IsLocked(); });
    PassNotice();
    Look("walk-voice-1-closed");
    Click("btnMic");
    Expect("an open microphone", IsOpen);
    Look("walk-voice-2-open");
    Expect("the quota's end", IsLocked);
    Look("walk-voice-3-quota");
    Expect("a new quota", [] { return !IsLocked(); });
}

TEST_F(VoiceWalk, AtTheTableOneHearsTheOthersRecordsThemAndSpeaksInTurn) {
    LaunchToMainPage();
    StartOwnRoom(GameMode::Takavar, 10, 2);
    PickRole();
    Listen();
    WatchUntil("a voice on the record", [&] {
        // On a busy machine a record may reach its end before anybody is heard.
        if (!ReportRecorder::instance->IsRecording)
            Click("record");
        return !ReportRecorder::instance->recordModel.Tracks.empty();
    });
    Look("walk-voice-4-heard");
    Click("record");
    ExpectText("ذخیره شد");
    const QDir folder(DataFolder());
    const auto record = ReportRecorder::ReadFromFile(folder.filePath(folder.entryList({"*.drv"}).constLast()));
    ASSERT_TRUE(record && !record->Tracks.empty());
    EXPECT_TRUE(heard.contains(record->Tracks[0].second.IdInRoom));

    WatchUntil("the own turn", [] { return Board().HasFloor() && IsOpen(); });
    Look("walk-voice-5-own-turn");
    PlayUntil("the turn's end", [] { return !Board().HasFloor(); });
    EXPECT_TRUE(IsLocked());
}

TEST_F(VoiceWalk, AnAdministratorListensWithoutASeat) {
    servers->Accounts().Administrator();
    LaunchToLogin();
    SubmitLogin(Local::AccountStore::AdministratorUsername);
    ReachMainPage();
    EnterLobby();
    Click("btnListen");
    const QString words = QString::fromUtf8(ReadFile(ArtFolder() + "/voices/lines.txt").value()).section('\n', 0, 0);
    Expect("a voice", [&] {
        if (!driver.Room().MemberAt(2)->user.IsMicOpen)
            emit driver.Room().said(2, words);
        return heard.contains(2);
    });
    Look("walk-voice-6-listening");
    driver.Room().StartGame();
    Expect("the board", [] { return isShown(UIManager::instance->panelGame); });
    EXPECT_TRUE(Shows("در حال شنود اتاق"));
    Look("walk-voice-7-listening-to-the-game");
    Click("endListening");
    Frames(2);
    EXPECT_FALSE(Shows("در حال شنود اتاق"));
}

} // namespace
} // namespace Dravelin
