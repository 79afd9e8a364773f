#include "core/Rest.h"
#include "core/Setting.h"
#include "engine/sound/Mixer.h"
#include "localserver/rooms/Room.h"
#include "protocol/AccessType.h"
#include "table/cards/LobbyItem.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/room/MicrophoneRight.h"
#include "talk/room/ZVoip.h"
#include "tests/support/guest/Guest.h"
#include "tests/support/net/RoomTest.h"
#include "tests/voice/VoiceSamples.h"
#include "voice/capture/SharedVoiceControlScope.h"
#include "voice/devices/SharedVoiceLegacyHooks.h"
#include "voice/wire/SharedVoiceReplies.h"

#include <QCoreApplication>
#include <QDir>
#include <QRegularExpression>

namespace Dravelin::ClientVoice {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using Controller = SharedVoiceClientController;

const QHostAddress Localhost("127.0.0.1");

/// A relay that forbids nothing.
class LaxRelay {
public:
    SharedVoiceSession Session(int seat) {
        SharedVoiceSession session = SampleSession();
        session.port = m_socket.Port();
        session.seat = seat;
        session.sessionId = QString::number(++m_lastSession);
        return session;
    }

    /// Answers whoever registers, and returns how much speech has come since the last call.
    int Serve() {
        int speech = 0;
        while (const auto datagram = m_socket.Receive()) {
            auto header = SharedVoiceWire::TryRead(datagram->bytes);
            if (!header || !SharedVoiceWire::Authenticate(datagram->bytes, m_key))
                continue;
            speech += header->Kind == SharedVoiceKind::Audio;
            if (!answers || header->Kind == SharedVoiceKind::Audio)
                continue;
            header->Kind = header->Kind == SharedVoiceKind::Hello ? SharedVoiceKind::HelloAck : SharedVoiceKind::Pong;
            m_socket.Send(SharedVoiceWire::Encode(*header, {}, m_key), datagram->source);
        }
        return speech;
    }

    bool answers = true;

private:
    const SharedVoiceKey m_key{KeyBytes()};
    UdpSocket m_socket{Localhost};
    int m_lastSession = 1'000'000;
};

std::vector<float> Tone() {
    std::vector<float> tone(SharedVoicePacketizer::FrameSamples);
    for (size_t index = 0; index < tone.size(); ++index)
        tone[index] = 0.5f * std::sin(float(index) * 0.05f);
    return tone;
}

float PeakOf(std::span<const float> samples) {
    float peak = 0;
    for (const float sample : samples)
        peak = std::max(peak, std::abs(sample));
    return peak;
}

/// Another person at the table, who talks by the client's own transport.
class Person {
public:
    Person(TestLoop& loop, Local::Services& servers, Local::Room& room) : m_guest(loop, room.Port()) {
        Local::Account& account = servers.Accounts().Create("friend", "secret", "دوست");
        m_guest.Say("vcp^2");
        m_guest.Say("ath^friend^" + servers.Accounts().IssueToken(account) + "^device^100");
        m_guest.Hear("gau^");
        m_guest.Say(QString("jtr^%1^^{}").arg(room.Record().id));
        seat = m_guest.Hear("jra^").last().section('^', 1).toInt();
        m_guest.Say("vcs^get");
        const auto reply = ParseRecord<VoiceSessionReply>(m_guest.Hear("vcs^").last().section('^', 1));
        transport.emplace(*reply->session, Localhost);
        transport->Start();
    }

    void Say(std::span<const float> frame) {
        QByteArray packet(400, '\0');
        packet.truncate(m_encoder.Encode(frame, {packet.data(), size_t(packet.size())}));
        transport->TrySendAudio(Payload(seat, {packet}), 1, Time::Steady());
    }
    /// The peak of what this seat has said since the last call.
    float Hear(int speaker) {
        float peak = 0;
        transport->DrainReceived(64, [&](const SharedVoiceReceivedFrame& frame) {
            QByteArrayView packets = SharedVoiceWire::FramesOf(frame.Payload);
            while (const auto packet = packets.isEmpty() ? std::nullopt : SharedVoiceWire::TakeFrame(packets)) {
                m_decoder.Decode(*packet, m_pcm);
                peak = frame.SpeakerSeat == speaker ? std::max(peak, PeakOf(m_pcm)) : peak;
            }
        });
        return peak;
    }

    int seat = Seats::None;
    std::optional<SharedVoiceTransport> transport;

private:
    Guest m_guest;
    SharedOpusEncoder m_encoder{24'000, 5, 400};
    SharedOpusDecoder m_decoder;
    std::vector<float> m_pcm = std::vector<float>(SharedVoicePacketizer::FrameSamples);
};

class SharedVoiceTest : public RoomTest {
public:
    SharedVoiceTest() {
        LoadNetworkScene(R"(
            RoomVoice {}
            Item { LobbyItem {} })",
                         "import Dravelin.Table\nimport Dravelin.Talk");
    }

    static Controller& Voice() { return *Controller::active; }
    ScriptedVoiceDevices& Devices() const { return *phone->voice; }

    [[nodiscard]] bool Register() {
        return RunUntil([&] { return relay.Serve(), Voice().IsRegistered(); });
    }
    /// Sits down, and gets a session on the lax relay in place of the room's own.
    void SitAtLaxRelay() {
        seat = room.SitDown();
        ASSERT_TRUE(Register());
        room.roomAnswers = false;
        Grant(relay.Session(seat));
        ASSERT_TRUE(Register());
    }
    void Grant(const SharedVoiceSession& session) { Reply({1, "ready", session}); }
    void Reply(const VoiceSessionReply& reply) { room.Push("vcs^" + ToWireJson(reply)); }
    /// The requests for a session since the last call.
    QStringList Requests() {
        QStringList requests;
        for (const QString& message : room.TakeSent())
            if (message.startsWith("vcs^"))
                requests.append(message.section('^', 1));
        return requests;
    }

    /// Presses the button, and speaks until the relay has heard it.
    void OpenMicrophone() {
        ASSERT_TRUE(Controller::TryToggleMicrophone());
        ASSERT_TRUE(RunUntil([&] {
            Devices().SpeakFrame(Tone());
            return relay.Serve() > 0;
        }));
    }
    /// Goes on speaking while the main thread handles nothing, until that was sent or thrown away. Returns how much has
    /// reached the relay.
    int SpeakIntoStall() {
        relay.Serve();
        for (int frame = 0; frame < 20; ++frame)
            Devices().SpeakFrame(Tone());
        while (Devices().Unread() > 0) {
            Time::Advance(0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return relay.Serve();
    }

    LaxRelay relay;
    int seat = Seats::None;
};

TEST_F(SharedVoiceTest, ThePlayerAndTheTableHearEachOther) {
    seat = room.SitDown();
    Person other(*this, *servers, room.Room());
    room.Settle();
    const std::vector<float> tone = Tone();
    EXPECT_TRUE(RunUntil([&] {
        other.Say(tone);
        return LogLines().contains(
            QString("[Voice] Seat %1 speaks, but has no card to be heard from.").arg(other.seat));
    }));
    SeatCards::RegisterSoundReciverLobby(other.seat, Find<LobbyItem>());
    ASSERT_TRUE(RunUntil([&] {
        other.Say(tone);
        return PeakOf(Devices().TakePlayed()) > 0.1f;
    }));

    EXPECT_TRUE(Controller::TryToggleMicrophone());
    ASSERT_TRUE(RunUntil([&] {
        Devices().SpeakFrame(tone);
        return other.Hear(seat) > 0.1f;
    }));
    EXPECT_TRUE(ZVoip::instance->Activated);
    EXPECT_GT(ZVoip::instance->levelFrame, 0.1f);
    EXPECT_TRUE(WaitFor([&] { return room.Room().MemberAt(seat)->user.IsMicOpen; })) << "it comes another way";

    EXPECT_TRUE(Controller::TryToggleMicrophone());
    room.Settle();
    EXPECT_FALSE(ZVoip::instance->Activated);
    EXPECT_FALSE(room.Room().MemberAt(seat)->user.IsMicOpen);
}

TEST_F(SharedVoiceTest, TheLogTellsWhoIsNotHeardInEachRoom) {
    const auto speak = [] {
        ZVoip::instance->Hear(5, {});
        ZVoip::instance->Hear(5, {});
    };
    room.SitDown();
    speak();
    Network().LeftRoom();
    room.SitDown();
    speak();
    SeatCards::RegisterSoundReciverLobby(5, Find<LobbyItem>());
    speak();
    const QString unheard = "[Voice] Seat 5 speaks, but has no card to be heard from.";
    EXPECT_THAT(LogLines().filter("Seat 5"), ElementsAre(unheard, unheard, "[Voice] Seat 5 is heard now."));
}

TEST_F(SharedVoiceTest, TheLogTellsTheLifeOfASession) {
    room.SitDown();
    ASSERT_TRUE(RunUntil([&] { return Logged("Session 1: registered"); }));
    Network().LeftRoom();
    const auto hasCounters = [](const QString& line) { return line.startsWith("[Voice] Session 1: ended {"); };
    EXPECT_THAT(LogLines().filter(QRegularExpression("Link|[Ss]ession")),
                ElementsAre("[Room] Link: connecting", "[Room] Link: accepted", "[Voice] A session is asked for.",
                            "[Voice] Session 1: granted for seat 3", "[Voice] Session 1: registered",
                            "[Room] Link: ended", testing::Truly(hasCounters)));
}

TEST_F(SharedVoiceTest, EverySpeakerCanHaveAnOutputOfTheirOwn) {
    Setting<SharedVoicePlaybackOptions>().UseEngineAudioSource = true;
    seat = room.SitDown();
    Person other(*this, *servers, room.Room());
    room.Settle();
    SeatCards::RegisterSoundReciverLobby(other.seat, Find<LobbyItem>());
    const std::vector<float> tone = Tone();
    std::vector<float> played(960);
    const auto isHeard = [&] {
        other.Say(tone);
        Mixer::Current().Render(played);
        return PeakOf(played) > 0.1f;
    };
    EXPECT_TRUE(RunUntil(isHeard));
    Controller::SpeakerClosed(other.seat);
    Mixer::Current().Render(played);
    EXPECT_EQ(PeakOf(played), 0);
    EXPECT_TRUE(RunUntil(isHeard));
    EXPECT_EQ(Devices().outputs, 0);
    Network().LeftRoom();
    Mixer::Current().Render(played);
    EXPECT_EQ(PeakOf(played), 0);
}

TEST_F(SharedVoiceTest, NothingLeavesOnceTheMessageThatTakesTheRightWasRead) {
    SitAtLaxRelay();
    OpenMicrophone();
    EXPECT_GT(SpeakIntoStall(), 0);
    room.Room().Broadcast(Message::CreateMessageMicDisallow(seat));
    // It has been read and waits for the main thread.
    while (!BackgroundWork::Any())
        QCoreApplication::processEvents();
    EXPECT_EQ(SpeakIntoStall(), 0);
    room.Settle();
    EXPECT_FALSE(Controller::IsMicrophoneWanted());
    EXPECT_EQ(Devices().Unread(), 0u);
    EXPECT_THAT(room.TakeSent(), Contains(QString("mcc^%1^state").arg(seat)));
}

TEST_F(SharedVoiceTest, AStalledClientFallsSilent) {
    SitAtLaxRelay();
    OpenMicrophone();
    Time::Advance(0.501);
    EXPECT_EQ(SpeakIntoStall(), 0);
    // It goes on with the next frame.
    EXPECT_TRUE(RunUntil([&] {
        Devices().SpeakFrame(Tone());
        return relay.Serve() > 0;
    }));
}

TEST_F(SharedVoiceTest, WhateverTakesThePlaceOrTheRightClosesTheMicrophone) {
    const std::pair<const char*, Action> ends[] = {
        {"the room takes the right", [&] { room.Push(QString("mcd^%1").arg(seat)); }},
        {"the button is locked", [] { MicrophoneRight::instance->SetQuotaLock(true); }},
        {"the button is pressed", [&] { Controller::TryToggleMicrophone(); }},
        {"the older voice closes it", [&] { Controller::TryStopMicrophone(); }},
        {"the player stands up", [&] { room.Push("ujn^player"); }},
        {"the player is thrown out", [&] { room.Push(QString("sru^player^%1").arg(seat)); }},
        {"the link is cut", [&] { room.Cut(); }},
        {"the player leaves", [&] { Network().LeftRoom(); }},
        {"the account signs out", [&] { Network().ShutDownNetworkManager(false, false); }},
        {"a game starts", [&] { room.Push("gst^[]"); }},
        {"the application is paused", [&] { stage->SetPaused(true); }},
    };
    for (const auto& [how, end] : ends) {
        SCOPED_TRACE(how);
        room.roomAnswers = true;
        SitAtLaxRelay();
        OpenMicrophone();
        end();
        Frames();
        relay.Serve();
        EXPECT_FALSE(Controller::IsMicrophoneWanted());
        EXPECT_FALSE(ZVoip::instance->Activated);
        Advance(1);
        EXPECT_EQ(relay.Serve(), 0);
        stage->SetPaused(false);
        MicrophoneRight::instance->SetQuotaLock(false);
        Network().LeftRoom();
    }
}

TEST_F(SharedVoiceTest, AMoveOrANewAudienceBringsANewSessionAndTheMicrophoneBack) {
    SitAtLaxRelay();
    OpenMicrophone();
    Requests();
    Controller::ObserveAudience("legacy-phase:1");
    Controller::ObserveAudience("legacy-phase:1");
    EXPECT_THAT(Requests(), IsEmpty());

    const std::pair<const char*, Action> changes[] = {
        {"another phase", [&] { Advance(1), Controller::ObserveAudience("legacy-phase:2"); }},
        {"a voice group", [&] { Advance(1), room.Push("evg^"); }},
        {"another seat, for which no request waits", [&] { room.Push(QString("yni^%1").arg(seat = 9)); }},
    };
    for (const auto& [what, change] : changes) {
        SCOPED_TRACE(what);
        change();
        // What the last session has said.
        relay.Serve();
        EXPECT_FALSE(Voice().IsRegistered());
        EXPECT_TRUE(Controller::IsMicrophoneWanted());
        EXPECT_THAT(Requests(), ElementsAre("renew"));
        const SharedVoiceSession session = relay.Session(seat);
        Grant(session);
        ASSERT_TRUE(RunUntil([&] {
            Devices().SpeakFrame(Tone());
            return relay.Serve() > 0;
        }));
        // Once is enough.
        Grant(session);
        EXPECT_TRUE(Voice().IsRegistered());
    }
}

TEST_F(SharedVoiceTest, ASessionWaitsForItsPlace) {
    SitAtLaxRelay();
    Grant(relay.Session(5));
    EXPECT_TRUE(Voice().IsRegistered()) << "the present one goes on";
    room.Push("yni^5");
    EXPECT_TRUE(Register());
    EXPECT_THAT(Requests(), IsEmpty());
}

TEST_F(SharedVoiceTest, AnUnsoundSessionOrNoneCostsTheVoiceAndNeverTheRoom) {
    SitAtLaxRelay();
    const auto with = [&](auto SharedVoiceSession::* field, auto value) {
        SharedVoiceSession session = relay.Session(seat);
        session.*field = value;
        return ToWireJson(VoiceSessionReply{1, "ready", session});
    };
    const std::pair<QString, const char*> replies[] = {
        {R"({"version":1,"status":"no-membership"})", ""},
        {R"({"version":1,"status":"revoked"})", ""},
        {"{", "voice-session-invalid"},
        {QString(8193, u' '), "voice-session-invalid"},
        {R"({"version":1,"status":"ready"})", "voice-session-invalid"},
        {R"({"version":2,"status":"revoked"})", "voice-session-invalid"},
        {R"({"version":1,"status":"unauthorized"})", "voice-session-rejected"},
        {with(&SharedVoiceSession::host, QString("127.0.0.2")), "voice-session-invalid"},
        {with(&SharedVoiceSession::maxPacketBytes, -1), "voice-session-invalid"},
    };
    for (const auto& [reply, failure] : replies) {
        Grant(relay.Session(seat));
        ASSERT_TRUE(Register());
        Frames();
        EXPECT_EQ(Voice().FailureCode(), "");
        room.Push("vcs^" + reply);
        EXPECT_EQ(Voice().FailureCode(), failure) << reply.toStdString();
        EXPECT_FALSE(Voice().IsRegistered());
        EXPECT_TRUE(Network().IsRoomLinkUp());
    }
    EXPECT_TRUE(Shows("راه‌اندازی صدای جدید انجام نشد"));

    // The next press tries again.
    Requests();
    Advance(1);
    EXPECT_TRUE(Controller::TryToggleMicrophone());
    EXPECT_THAT(Requests(), ElementsAre("renew"));
    Advance(7.9);
    EXPECT_EQ(Voice().FailureCode(), "");
    Advance(0.2);
    EXPECT_EQ(Voice().FailureCode(), "voice-session-timeout");

    // Whoever presses nothing hears the others again, too.
    Advance(25);
    EXPECT_THAT(Requests(), IsEmpty());
    Advance(10);
    EXPECT_THAT(Requests(), ElementsAre("renew"));
    Grant(relay.Session(seat));
    EXPECT_TRUE(Register());
}

TEST_F(SharedVoiceTest, WhoeverHasStoodUpIsToldOfNoLostSession) {
    SitAtLaxRelay();
    room.Push("ujn^player");
    ASSERT_FALSE(Network().isJoined());
    room.Push(R"(vcs^{"version":1,"status":"revoked"})");
    Advance(9);
    EXPECT_EQ(Voice().FailureCode(), "");
}

TEST_F(SharedVoiceTest, AMicrophoneThatDoesNotOpenSaysWhy) {
    SitAtLaxRelay();
    using Status = ScriptedVoiceDevices::Status;
    const auto expect = [&](const char* notice, double after = 0) {
        EXPECT_TRUE(Controller::TryToggleMicrophone());
        Advance(after);
        Frames(2);
        EXPECT_TRUE(Shows(notice)) << notice;
        EXPECT_TRUE(Logged(notice)) << notice;
        EXPECT_FALSE(Controller::IsMicrophoneWanted());
        EXPECT_THAT(room.TakeSent(), Contains(QString("mcc^%1^state").arg(seat))) << notice;
    };
    Devices().mayRecord = false;
    expect("پس از تأیید مجوز");
    EXPECT_EQ(Devices().permissionRequests, 1);
    Devices().mayRecord = true;
    Devices().startStatus = Status::Failed;
    expect("میکروفن راه‌اندازی نشد");
    Devices().startStatus = Status::Pending;
    expect("بیش از حد طول کشید", 8.2);
    Devices().startStatus = Status::Done;
    ZVoip::instance->OpusFrameCountSend = 11;
    expect("قابل استفاده نیست");
    ZVoip::instance->OpusFrameCountSend = 2;

    OpenMicrophone();
    Devices().isUnplugged = true;
    ASSERT_TRUE(WaitFor([&] { return !Controller::IsMicrophoneWanted(); }));
    EXPECT_TRUE(Shows("دریافت صدای میکروفن متوقف شد"));
    Devices().isUnplugged = false;
    OpenMicrophone();
}

TEST_F(SharedVoiceTest, FramesComeAtTheirFullRateOnceTheMicrophoneIsWanted) {
    SitAtLaxRelay();
    // An answer may still be on its way.
    EXPECT_TRUE(RunUntil([] { return Rest::IsDue(); }));
    Devices().startStatus = ScriptedVoiceDevices::Status::Pending;
    EXPECT_TRUE(Controller::TryToggleMicrophone());
    Advance(3);
    EXPECT_FALSE(Rest::IsDue());
}

TEST_F(SharedVoiceTest, ARelayThatFallsSilentIsHeardAgain) {
    SitAtLaxRelay();
    SharedVoiceSession session = relay.Session(seat);
    session.keepAliveSeconds = 1;
    session.endpointTimeoutSeconds = 3;
    Grant(session);
    ASSERT_TRUE(Register());
    OpenMicrophone();
    relay.answers = false;
    ASSERT_TRUE(RunUntil([&] { return relay.Serve(), !Voice().IsRegistered(); }, 100));
    Frames();
    EXPECT_FALSE(ZVoip::instance->Activated);
    relay.answers = true;
    EXPECT_TRUE(RunUntil([&] {
        Devices().SpeakFrame(Tone());
        return relay.Serve() > 0;
    }));
    EXPECT_TRUE(ZVoip::instance->Activated);
}

TEST_F(SharedVoiceTest, ARelayThatStaysSilentCostsTheWishToSpeakAndGetsANewSession) {
    SitAtLaxRelay();
    OpenMicrophone();
    Requests();
    relay.answers = false;
    EXPECT_TRUE(RunUntil([&] { return relay.Serve(), Shows("ارتباط صوت برقرار نشد"); }, 100));
    EXPECT_FALSE(Controller::IsMicrophoneWanted());
    EXPECT_THAT(Requests(), ElementsAre("renew"));

    // Where nothing gets through, no session helps.
    const double asked = Time::Real();
    Grant(relay.Session(seat));
    EXPECT_TRUE(RunUntil([&] { return Requests().contains("renew"); }, 100));
    EXPECT_GT(Time::Real() - asked, 29);

    // Either the relay comes back, or the new session does.
    relay.answers = true;
    ASSERT_TRUE(Register());
    Advance(9);
    EXPECT_TRUE(Voice().IsRegistered());
    Grant(relay.Session(seat));
    ASSERT_TRUE(Register());
    Frames(3);
    EXPECT_EQ(Voice().FailureCode(), "");
    EXPECT_FALSE(ZVoip::instance->Activated);
    OpenMicrophone();
}

TEST_F(SharedVoiceTest, TheSpeakerButtonLeadsFromOneOutputToTheNext) {
    using enum SharedVoiceRoute;
    SitAtLaxRelay();
    const auto isOn = [] { return SharedVoiceLegacyHooks::Speaker(); };
    EXPECT_TRUE(Controller::TrySetSpeakerRoute(true));
    EXPECT_TRUE(RunUntil(isOn));
    EXPECT_TRUE(Controller::TryToggleSpeakerRoute());
    EXPECT_TRUE(RunUntil([&] { return !isOn(); }));
    EXPECT_EQ(Devices().microphoneOptions.Route, Earpiece);
    EXPECT_TRUE(Controller::TryToggleSpeakerRoute());
    EXPECT_TRUE(RunUntil(isOn));

    Devices().hasHeadset = true;
    Devices().refusedRoutes = {Headset};
    EXPECT_TRUE(Controller::TryToggleSpeakerRoute());
    EXPECT_EQ(Devices().microphoneOptions.Route, Headset);
    EXPECT_TRUE(RunUntil([&] { return Shows("خروجی قبلی حفظ شد"); }));
    EXPECT_EQ(Devices().microphoneOptions.Route, Speaker);
}

TEST_F(SharedVoiceTest, APressDuringACallOnlyAsksForTheSoundBack) {
    using enum ISharedVoiceCapture::FocusRecovery;
    SitAtLaxRelay();
    Devices().isInterrupted = true;
    Devices().focusRecovery = Pending;
    {
        const SharedVoiceControlScope message({}, [] {});
        EXPECT_TRUE(Controller::TryToggleMicrophone());
    }
    Advance(3.1);
    EXPECT_FALSE(Shows("بازیابی صدا انجام نشد"));
    EXPECT_TRUE(WaitFor([&] { return Devices().flushes > 0; })) << "the table is silent at once";
    EXPECT_TRUE(LogLines().contains("[Voice] The table is silenced: a call"));
    EXPECT_TRUE(Controller::TryToggleMicrophone());
    EXPECT_FALSE(Controller::IsMicrophoneWanted());
    Advance(3.1);
    EXPECT_TRUE(Shows("بازیابی صدا انجام نشد"));
    EXPECT_TRUE(Controller::TryToggleMicrophone());
    Devices().isInterrupted = false;
    Devices().focusRecovery = Done;
    Frames();
    EXPECT_TRUE(Shows("صدای اتاق بازیابی شد"));
    OpenMicrophone();
}

TEST_F(SharedVoiceTest, AnAdministratorListensWithoutAPlace) {
    room.SignIn(AccessType::GameManager);
    room.OpenRoom({});
    room.Enter();
    EXPECT_TRUE(Controller::TryStartManagedListen(*Network().roomConnection, false));
    ASSERT_TRUE(Register());
    EXPECT_TRUE(Controller::TryToggleMicrophone());
    EXPECT_TRUE(Shows("برای این نوع عضویت فعال نیست"));
    // The room is asked every ten seconds, and not while the end is looked at.
    const double begin = Time::Real();
    EXPECT_TRUE(RunUntil([&] { return Time::Real() > begin + 35; }));
    EXPECT_TRUE(Voice().AdminRequested());
    EXPECT_TRUE(Voice().IsRegistered());

    room.TakeSent();
    EXPECT_TRUE(Controller::TryStartManagedListen(*Network().roomConnection, false));
    EXPECT_FALSE(Voice().AdminRequested());
    EXPECT_THAT(room.TakeSent(), ElementsAre(testing::Truly([](const QString& sent) {
                    return sent.startsWith("lt2^") && sent.endsWith("^False");
                })));
}

TEST_F(SharedVoiceTest, AHundredChangesLeaveNothingBehind) {
    // Threads and descriptors; others that end meanwhile do no harm.
    const auto held = [&] {
        Frames();
        return std::array{QDir("/proc/self/task").count(), QDir("/proc/self/fd").count()};
    };
    const int id = room.OpenRoom({.simulated = 1}).Record().id;
    const auto visit = [&](int changes) {
        room.Enter();
        Network().JoinRoom(id, {});
        room.Settle();
        for (int change = 0; change < changes; ++change) {
            ASSERT_TRUE(Register());
            if (!Controller::IsMicrophoneWanted())
                Controller::TryToggleMicrophone();
            ASSERT_TRUE(RunUntil([] { return ZVoip::instance->Activated; }));
            if (change % 2 == 0)
                Network().SendToRoom(Message::CreateMessageChangeSeat(Network().MyIdInRoom(), 2 + change % 9));
            else
                Controller::ObserveAudience(QString::number(change));
            room.Settle();
        }
        Network().LeftRoom();
        ASSERT_TRUE(WaitFor([&] { return room.Room().Peers().isEmpty(); }));
    };
    visit(2);
    const auto before = held();
    for (int count = 0; count < 10; ++count)
        visit(10);
    EXPECT_TRUE(RunUntil([&] { return std::ranges::equal(held(), before, std::less_equal()); }))
        << testing::PrintToString(held());
    EXPECT_EQ(Devices().microphones, 0);
    EXPECT_EQ(Devices().outputs, 0);
}

} // namespace
} // namespace Dravelin::ClientVoice
