#include "talk/older/OlderVoice.h"
#include "engine/sound/Mixer.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "protocol/AccessType.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/older/RoomListening.h"
#include "talk/room/ZVoip.h"
#include "tests/support/guest/Guest.h"
#include "tests/support/lobby/LobbyTest.h"
#include "transport/udp/UdpSocket.h"
#include "voice/wire/ZVoipFrame.h"

#include <QCoreApplication>
#include <QDir>

#include <numbers>

namespace Dravelin {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

const QHostAddress Localhost("127.0.0.1");

/// A player in a room of the older voice, whose relay is played by the test and forbids nothing.
class OlderVoiceTest : public LobbyTest {
public:
    OlderVoiceTest() { phone->audible = true; }

    /// Sits down on seat 3.
    void SitDown() {
        room.Use(servers->Get<Local::GameServers>().OpenRoom(
            {.record = {.name = "older", .MaxUser = 10}, .hasOlderVoice = true}));
        for (int seat = 0; seat < 3; ++seat)
            room.Room().SeatSimulated();
        room.Enter();
        Link().roomDetail.UdpReciverPort = ear.Port() - 3;
        Link().roomDetail.UdpSenderPort = mouth.Port() - 1;
        Network().JoinRoom(room.Room().Record().id, {});
        room.Settle();
        Frames();
        room.TakeSent();
    }
    static RoomConnection& Link() { return *Network().roomConnection; }
    static ZVoip& Voice() { return *ZVoip::instance; }

    /// Records so many frames of 20 ms.
    void Record(int frames, float level = 0.3f) {
        std::vector<float> samples(size_t(frames) * 960);
        for (size_t index = 0; index < samples.size(); ++index)
            samples[index] = level * (index % 100 < 50 ? 1.0f : -1.0f);
        phone->voice->SpeakIntoRing(samples);
        Frames();
    }
    /// What has reached the relay.
    QByteArrayList TakeSpeech() {
        QByteArrayList speech;
        while (const auto datagram = ear.Receive())
            speech += datagram->bytes.toByteArray();
        return speech;
    }

    /// Whether anything is heard in the next half second.
    static bool IsHeard() {
        std::vector<float> output(24'000);
        Mixer::Current().Render(output);
        return std::ranges::any_of(output, [](float sample) { return std::abs(sample) > 0.1f; });
    }

    UdpSocket ear{Localhost};
    UdpSocket mouth{Localhost};
};

TEST_F(OlderVoiceTest, SendsWhatIsSaidWhileTheMicrophoneIsOpen) {
    SitDown();
    Record(20);
    Voice().DoService();
    EXPECT_THAT(room.TakeSent(), testing::ElementsAre("mco^3"));
    Frames(3);
    EXPECT_THAT(TakeSpeech(), IsEmpty()) << "It was said before.";

    Record(11);
    const QByteArrayList speech = TakeSpeech();
    ASSERT_THAT(speech, SizeIs(2)) << "The last frame waits for more, and the rest of them for a datagram.";
    EXPECT_TRUE(speech[0].startsWith(QByteArray("\3\0\5\0", 4)));
    EXPECT_THAT(ZVoipFrame::fromFrame(speech[0]), SizeIs(5));
    EXPECT_GT(Voice().levelFrame, 0.2f);

    // Silence goes on for half a second, and then costs nothing.
    Record(40, 0);
    EXPECT_THAT(TakeSpeech(), SizeIs(5));
    Record(40, 0);
    EXPECT_THAT(TakeSpeech(), IsEmpty());

    Voice().DoService();
    EXPECT_THAT(room.TakeSent(), testing::ElementsAre("mcc^3"));
    EXPECT_FALSE(phone->voice->pluginRecords);
    EXPECT_EQ(Voice().levelFrame, 0);
}

TEST_F(OlderVoiceTest, APressWithoutALinkSaysSo) {
    SitDown();
    Link().roomDetail.IP.clear();
    room.Push("yni^5");
    Frames();
    Voice().DoService();
    EXPECT_TRUE(Shows("هنوز آماده نیست"));
    EXPECT_FALSE(Voice().Activated);
}

TEST_F(OlderVoiceTest, EveryWayOutOfTheRoomClosesTheMicrophone) {
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"the lost right", [&] { room.Push("mcd^3"); }},
        {"the server's word", [&] { room.Push("mcc^3"); }},
        {"a kick", [&] { room.Push("sru^player^3"); }},
        {"a lost link", [&] { room.Cut(); }},
        {"leaving", [&] { Network().LeftRoom(); }},
        {"the sign-out", [&] { Network().ShutDownNetworkManager(false, false); }},
        {"the start of the game", [&] { room.StartGame(); }},
        {"a pause", [&] { stage->SetPaused(true); }},
        {"a message that could not be dealt with",
         [&] { ClientVoice::SharedVoiceClientController::active->CaptureControlFailed(Link()); }},
    };
    for (const auto& [name, leave] : ways) {
        SCOPED_TRACE(name);
        Restart();
        LoadRoomScene();
        SitDown();
        Voice().DoService();
        Record(6);
        EXPECT_THAT(TakeSpeech(), SizeIs(1));

        leave();
        TakeSpeech();
        Record(20);
        EXPECT_THAT(TakeSpeech(), IsEmpty());
        EXPECT_FALSE(Voice().Activated);
        EXPECT_FALSE(phone->voice->pluginRecords);
        stage->SetPaused(false);
    }
}

TEST_F(OlderVoiceTest, NothingLeavesOnceTheMessageThatTakesTheRightWasRead) {
    SitDown();
    Voice().DoService();
    Record(6);
    EXPECT_THAT(TakeSpeech(), SizeIs(1));
    room.Room().Broadcast(Message::CreateMessageMicDisallow(3));
    // It has been read and waits for the main thread.
    while (!BackgroundWork::Any())
        QCoreApplication::processEvents();
    Record(40);
    EXPECT_THAT(TakeSpeech(), IsEmpty());
    room.Settle();
    EXPECT_FALSE(Voice().Activated);
}

TEST_F(OlderVoiceTest, AnOpenMicrophoneStaysInThePlayersHands) {
    SitDown();
    Voice().DoService();
    Frames();
    for (const bool expected : {!Voice().isSpeckerOn, bool(Voice().isSpeckerOn)}) {
        Click("btnSpeaker");
        EXPECT_EQ(phone->voice->settings[IVoicePlugin::Setting::SpeakerMode] != 0, expected);
    }
    room.Push("yni^5");
    Frames(3);
    EXPECT_TRUE(Voice().Activated);
    EXPECT_TRUE(phone->voice->pluginRecords);
    Voice().DoService();
    EXPECT_FALSE(phone->voice->pluginRecords);
}

TEST_F(OlderVoiceTest, ARelayThatAnswersNobodyIsShownAndAskedAgain) {
    SitDown();
    const QString offer = "بلندگو را بزنید";
    ASSERT_TRUE(RunUntil([&] { return Shows(offer); }));
    EXPECT_TRUE(LogLines().contains("[Voice] The table is silenced: no answer from the relay"));
    while (mouth.Receive()) {
    }
    Click("btnSpeaker");
    Frames(2);
    EXPECT_FALSE(Shows(offer));
    EXPECT_TRUE(LogLines().contains("[Voice] The table is let through."));
    EXPECT_TRUE(WaitFor([&] { return mouth.Receive().has_value(); }));
}

TEST_F(OlderVoiceTest, HearsWhoSitsAtTheTable) {
    Voice().audioClipLength = 0;
    SitDown();
    std::optional<UdpSocket::Datagram> registration;
    ASSERT_TRUE(WaitFor([&] { return (registration = mouth.Receive()).has_value(); }));
    EXPECT_EQ(registration->bytes, "cnn,    3");

    SharedOpusEncoder encoder(24'000, 5, SharedOpusEncoder::LargestPacket);
    std::vector<char> packet(SharedOpusEncoder::LargestPacket);
    std::vector<float> humming(960);
    for (size_t index = 0; index < humming.size(); ++index)
        humming[index] = 0.5f * float(std::sin(2 * std::numbers::pi * 300 * double(index) / 48'000));
    const QByteArray spoken(packet.data(), encoder.Encode(humming, packet));
    const QByteArray datagram = ZVoipFrame::ToFrame(1, QByteArrayList(5, spoken));

    QList<int> heard;
    QObject::connect(&Voice(), &ZVoip::heard, [&](int seat) { heard += seat; });
    mouth.Send(datagram, {Localhost, registration->source.port});
    ASSERT_TRUE(WaitFor([&] { return !heard.isEmpty(); }));
    EXPECT_THAT(heard, testing::ElementsAre(1));
    EXPECT_TRUE(IsHeard());

    const auto says = [&](int seat) {
        Frames();
        OlderVoice::instance->AddvoipToPlayer(datagram, seat);
        return IsHeard();
    };
    EXPECT_TRUE(says(1));
    EXPECT_FALSE(says(9)) << "Nobody sits there.";
    stage->SetPaused(true);
    OlderVoice::instance->AddvoipToPlayer(datagram, 1);
    EXPECT_FALSE(IsHeard());
    stage->SetPaused(false);
    EXPECT_TRUE(says(1));
}

TEST_F(OlderVoiceTest, AMicrophoneThatGoesAwayClosesAndServesAgainOnceItIsBack) {
    SitDown();
    Voice().DoService();
    Frames();
    phone->voice->pluginRecords = false;
    Frames();
    EXPECT_FALSE(Voice().Activated);
    EXPECT_TRUE(
        Shows("میکروفن راه‌اندازی نشد؛ دستگاه ورودی را بررسی کنید."));
    EXPECT_THAT(room.TakeSent(), testing::ElementsAre("mco^3", "mcc^3"));
    Voice().DoService();
    Record(6);
    EXPECT_THAT(TakeSpeech(), SizeIs(1));
}

TEST_F(OlderVoiceTest, AbsurdSettingsCostTheMicrophoneAlone) {
    const std::pair<int, int> settings[] = {{0, 12'000}, {100'000, 12'000}, {5, -1}, {5, 2'000'000'000}};
    for (const auto& [frames, bitrate] : settings) {
        Network().serverModel.VoipFrameCount = frames;
        Network().serverModel.VoipBitrate = bitrate;
        Network().serverModel.VoipBuferLength = 2'000'000'000;
        SitDown();
        Voice().DoService();
        EXPECT_FALSE(Voice().Activated);
        EXPECT_TRUE(Shows(
            "میکروفن روی این سرور کار نمی‌کند؛ سرور دیگری را انتخاب کنید."));
        EXPECT_TRUE(Network().isJoined());
        Network().LeftRoom();
        Advance(4, 0.25);
    }
}

/// Rooms of the local servers, which tell the client how they talk.
class LocalVoice : public LobbyTest {
public:
    LocalVoice() {
        QObject::connect(&Voice(), &ZVoip::heard, [this](int seat) { heard += seat; });
    }

    void OpenOlderRoom() {
        room.Use(servers->Get<Local::GameServers>().OpenRoom(
            {.record = {.name = "older", .MaxUser = 10}, .hasOlderVoice = true}));
    }
    /// Another person takes the first seat.
    std::unique_ptr<Guest> SeatSpeaker() {
        Local::Account& account = servers->Accounts().Create("speaker", "secret", "speaker");
        auto speaker = std::make_unique<Guest>(*this, room.Room().Port());
        speaker->Say("ath^speaker^" + servers->Accounts().IssueToken(account) + "^device^100");
        speaker->Hear("gau^");
        speaker->Say(QString("jtr^%1^^{}").arg(room.Room().Record().id));
        speaker->Hear("jra^0");
        return speaker;
    }
    /// The speaker goes on until a word is heard.
    [[nodiscard]] bool HearsSpeaker() {
        heard.clear();
        return WaitFor([&] {
            mouth.Send(ZVoipFrame::ToFrame(0, {"hello"}), {Localhost, quint16(room.Room().Record().UdpReciverPort)});
            return heard.contains(0);
        });
    }

    static ZVoip& Voice() { return *ZVoip::instance; }

    UdpSocket mouth{Localhost};
    QList<int> heard;
};

TEST_F(LocalVoice, TheRoomDecidesWhichVoiceItSpeaks) {
    room.SitDown();
    Frames();
    EXPECT_FALSE(OlderVoice::instance->IsConnected());
    Network().LeftRoom();
    OpenOlderRoom();
    const auto speaker = SeatSpeaker();
    room.Enter();
    Network().JoinRoom(room.Room().Record().id, {});
    room.Settle();
    EXPECT_TRUE(OlderVoice::instance->IsConnected());
    EXPECT_TRUE(HearsSpeaker());
}

struct ListeningRuling : RoomManagementNeighbour {
    std::optional<bool> CanListen(bool) const override { return true; }
};

TEST_F(LocalVoice, AnAdministratorListensWithoutASeat) {
    room.SignIn(AccessType::GameManager);
    OpenOlderRoom();
    const auto speaker = SeatSpeaker();
    room.Enter();
    RoomListening& listening = *RoomListening::instance;

    listening.ListenToRoom();
    EXPECT_TRUE(HearsSpeaker());
    listening.ListenToRoom2();
    EXPECT_TRUE(Shows("برای قابلیت جدید، بدون صندلی و با قابلیت قدیمی خاموش در اتاق باشید."));
    Frames();
    EXPECT_TRUE(Shows("در حال شنود اتاق"));
    // The room may rule on listening only after that has begun.
    const auto withoutRuling = std::exchange(Network().neighbours.management, std::make_shared<ListeningRuling>());
    listening.ListenToRoom();
    EXPECT_FALSE(OlderVoice::instance->IsConnected());
    Network().neighbours.management = withoutRuling;
    Frames();
    EXPECT_FALSE(Shows("در حال شنود اتاق"));

    listening.ListenToRoom2();
    Frames(2);
    Click("endListening");
    Frames();
    EXPECT_FALSE(Shows("در حال شنود اتاق"));
    listening.ListenToRoom2();
    EXPECT_TRUE(HearsSpeaker());
    Frames();
    EXPECT_TRUE(Shows("در حال شنود اتاق"));
    EXPECT_THAT(room.TakeSent(),
                testing::Contains(testing::ResultOf([](const QString& sent) { return sent.endsWith("^True"); }, true)));
    Network().JoinRoom(room.Room().Record().id, {});
    room.Settle();
    EXPECT_TRUE(Shows("شنود به‌علت تغییر اتصال یا دسترسی متوقف شد."));
    EXPECT_TRUE(HearsSpeaker()) << "Now from a seat.";
}

TEST_F(LocalVoice, ManyChangesLeaveNothingBehind) {
    room.SignIn(AccessType::GameManager);
    OpenOlderRoom();
    const auto held = [&] {
        Frames();
        return std::array{QDir("/proc/self/task").count(), QDir("/proc/self/fd").count()};
    };
    const auto visit = [&] {
        room.Enter();
        Network().JoinRoom(room.Room().Record().id, {});
        room.Settle();
        for (int seat = 1; seat < 10; ++seat) {
            Frames();
            if (!Voice().Activated)
                Voice().DoService();
            ASSERT_TRUE(Voice().Activated);
            Network().SendToRoom(Message::CreateMessageChangeSeat(Network().MyIdInRoom(), seat));
            room.Settle();
            ASSERT_EQ(Network().MyIdInRoom(), seat);
        }
        Network().LeftRoom();
        ASSERT_TRUE(WaitFor([&] { return room.Room().Peers().isEmpty(); }));
    };
    visit();
    const auto before = held();
    for (int count = 0; count < 10; ++count)
        visit();
    EXPECT_TRUE(RunUntil([&] { return std::ranges::equal(held(), before, std::less_equal()); }))
        << testing::PrintToString(held());
    EXPECT_FALSE(phone->voice->pluginRecords);
}

} // namespace
} // namespace Dravelin
