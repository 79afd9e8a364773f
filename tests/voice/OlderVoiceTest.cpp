#include "core/Time.h"
#include "tests/support/core/CoreTest.h"
#include "voice/older/AdminRoomListener.h"
#include "voice/older/SeatVoicePlayback.h"
#include "voice/older/ZVoipConnection.h"
#include "voice/wire/ZVoipFrame.h"

#include <numbers>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::SizeIs;

const QHostAddress Localhost("127.0.0.1");
constexpr size_t FrameSamples = 960;

/// So many datagrams of 5 packets, each a humming of 100 ms.
QByteArrayList Speech(int datagrams, int seat = 4, float volume = 0.4f) {
    SharedOpusEncoder encoder(24'000, 5, SharedOpusEncoder::LargestPacket);
    std::vector<char> packet(SharedOpusEncoder::LargestPacket);
    std::array<float, FrameSamples> pcm;
    int time = 0;
    QByteArrayList speech;
    for (int datagram = 0; datagram < datagrams; ++datagram) {
        QByteArrayList packets;
        for (int frame = 0; frame < 5; ++frame) {
            for (float& sample : pcm)
                sample = volume * float(std::sin(2 * std::numbers::pi * 200 * ++time / 48'000));
            packets += QByteArray(packet.data(), encoder.Encode(pcm, packet));
        }
        speech += ZVoipFrame::ToFrame(seat, packets);
    }
    return speech;
}

std::vector<float> Play(SeatVoicePlayback& playback, size_t samples) {
    std::vector<float> output(samples, 7);
    playback.Render(output);
    return output;
}

bool IsSilent(const std::vector<float>& samples) {
    return std::ranges::all_of(samples, [](float sample) { return sample == 0; });
}

TEST(SeatVoicePlaybackTest, HoldsBackThePrebufferAndPlaysAShortWord) {
    SeatVoicePlayback playback(9600);
    const QByteArrayList speech = Speech(4);
    EXPECT_TRUE(playback.RecivedVoip(speech[0]));
    EXPECT_TRUE(IsSilent(Play(playback, 4800)));
    EXPECT_TRUE(playback.RecivedVoip(speech[1]));
    EXPECT_FALSE(IsSilent(Play(playback, 9600)));
    EXPECT_EQ(playback.LoadedPcm(), 0u);

    playback.BeginSpeech();
    EXPECT_TRUE(playback.RecivedVoip(speech[2]));
    EXPECT_EQ(playback.RecivedPackets(), 1);
    EXPECT_TRUE(IsSilent(Play(playback, SeatVoicePlayback::EndOfSpeech)));
    EXPECT_FALSE(IsSilent(Play(playback, 4800)));
}

TEST(SeatVoicePlaybackTest, AfterAPauseSpeechBeginsAsLoudAsItIs) {
    SeatVoicePlayback playback(0);
    EXPECT_TRUE(playback.RecivedVoip(Speech(1, 4, 0.9f)[0]));
    EXPECT_GT(std::ranges::max(Play(playback, SeatVoicePlayback::EndOfSpeech + 1)), 0.8f);
    EXPECT_TRUE(playback.RecivedVoip(Speech(1, 4, 0.01f)[0]));
    EXPECT_LT(std::ranges::max(Play(playback, 4800)), 0.02f);
}

TEST(SeatVoicePlaybackTest, KeepsAMinuteAndThenGivesUpTheOldest) {
    SeatVoicePlayback playback(0);
    const QByteArrayList speech = Speech(10);
    const QByteArray silence = [] {
        SharedOpusEncoder encoder(24'000, 5, SharedOpusEncoder::LargestPacket);
        std::vector<char> packet(SharedOpusEncoder::LargestPacket);
        const QByteArray quiet(packet.data(), encoder.Encode(std::array<float, FrameSamples>{}, packet));
        return ZVoipFrame::ToFrame(4, QByteArrayList(50, quiet));
    }();
    for (const QByteArray& datagram : speech)
        playback.RecivedVoip(datagram);
    for (int second = 0; second < 64; ++second)
        playback.RecivedVoip(silence);
    EXPECT_EQ(playback.LoadedPcm(), SeatVoicePlayback::MostSamples);
    EXPECT_FALSE(IsSilent(Play(playback, 4800)));
    playback.RecivedVoip(silence);
    playback.RecivedVoip(silence);
    EXPECT_EQ(playback.LoadedPcm(), SeatVoicePlayback::MostSamples);
    // Opus fades what it last heard.
    Play(playback, 4800);
    EXPECT_TRUE(std::ranges::all_of(Play(playback, 48'000), [](float each) { return std::abs(each) < 0.01f; }));
}

TEST(SeatVoicePlaybackTest, BrokenSpeechCostsItselfAlone) {
    SeatVoicePlayback playback(0);
    const QByteArray good = Speech(1)[0];
    const QByteArray broken[] = {"", "12345", good.chopped(1), ZVoipFrame::ToFrame(4, {"\xff\xff\xff", "x"}),
                                 QByteArray(60'000, '\xff')};
    for (const QByteArray& datagram : broken)
        playback.RecivedVoip(datagram);
    EXPECT_FALSE(playback.RecivedVoip(broken[3]));
    playback.StopAdminPlayback(reinterpret_cast<const AdminRoomListener&>(good));
    EXPECT_EQ(playback.LoadedPcm(), 0u);
    EXPECT_TRUE(playback.RecivedVoip(good));
    EXPECT_EQ(playback.LoadedPcm(), 5 * FrameSamples);
}

/// The server's row of ports from which it sends speech, as far as a test needs it.
class OlderVoiceTest : public CoreTest {
public:
    struct Heard {
        int speaker;
        QByteArray datagram;
        bool operator==(const Heard&) const = default;
    };

    OlderVoiceTest() : firstPort(std::min(first.Port(), second.Port()) - 1) {}

    int SeatOf(const UdpSocket& port) const { return port.Port() - firstPort; }
    SpeakerPorts::Deliver Listen() {
        return [this](int speaker, QByteArrayView datagram) {
            std::lock_guard lock(m_gate);
            m_heard.push_back({speaker, datagram.toByteArray()});
        };
    }
    std::vector<Heard> TakeHeard() {
        std::lock_guard lock(m_gate);
        return std::exchange(m_heard, {});
    }
    [[nodiscard]] bool Hears(const Heard& expected) {
        return WaitFor([&] {
            std::lock_guard lock(m_gate);
            return std::ranges::count(m_heard, expected) > 0;
        });
    }
    /// The next datagram that reaches the server there.
    UdpSocket::Datagram Receive(UdpSocket& port) {
        std::optional<UdpSocket::Datagram> datagram;
        EXPECT_TRUE(WaitFor([&] { return (datagram = port.Receive()).has_value(); }));
        datagram->source.address = Localhost;
        return *datagram;
    }

    UdpSocket first{Localhost};
    UdpSocket second{Localhost};
    UdpSocket ear{Localhost};
    const int firstPort;

private:
    std::mutex m_gate;
    std::vector<Heard> m_heard;
};

TEST_F(OlderVoiceTest, RegistersForEachSpeakerAndHearsOnlyTheRelay) {
    ZVoipConnection link(Localhost, ear.Port() - 7, firstPort, 7, Listen());
    link.SendVoice("speech");
    EXPECT_EQ(Receive(ear).bytes, "speech");

    link.AddReciver(SeatOf(first));
    const UdpEndpoint client = Receive(first).source;
    for (int attempt = 1; attempt < 10; ++attempt) {
        Advance(1, 1);
        EXPECT_EQ(Receive(first).bytes, "cnn,    7");
    }
    Advance(3, 1);
    first.Send("speech", client);
    ASSERT_TRUE(Hears({SeatOf(first), "speech"}));
    EXPECT_FALSE(first.Receive()) << "Ten are enough.";

    // A new port of the client's, and the old one hears nothing more.
    link.ReCheckReciver(SeatOf(first));
    const UdpEndpoint anew = Receive(first).source;
    EXPECT_NE(anew.port, client.port);
    second.Send("foreign", anew);
    first.Send("late", client);
    first.Send("cno", anew);
    first.Send("new", anew);
    ASSERT_TRUE(Hears({SeatOf(first), "new"}));
    EXPECT_THAT(TakeHeard(), ElementsAre(Heard{SeatOf(first), "speech"}, Heard{SeatOf(first), "new"}));
    Advance(3, 1);
    link.AddReciver(SeatOf(second));
    Receive(second);
    EXPECT_FALSE(first.Receive()) << "It has answered.";
}

TEST_F(OlderVoiceTest, AFloodFromOneSpeakerLeavesTheOthersWhole) {
    ZVoipConnection link(Localhost, 0, firstPort, -1, Listen());
    link.SendVoice("Nobody speaks without a seat.");
    link.AddReciver(SeatOf(first));
    link.AddReciver(SeatOf(second));
    const UdpEndpoint flooded = Receive(first).source;
    const UdpEndpoint other = Receive(second).source;
    const QByteArray noise = ZVoipFrame::ToFrame(1, QByteArrayList(40, "x"));
    const QByteArrayList speech = Speech(20);
    for (const QByteArray& datagram : speech) {
        for (int count = 0; count < 200; ++count)
            first.Send(noise, flooded);
        second.Send(datagram, other);
        ASSERT_TRUE(Hears({SeatOf(second), datagram}));
    }
    const std::vector<Heard> heard = TakeHeard();
    const auto fromFlood = std::ranges::count(heard, SeatOf(first), &Heard::speaker);
    EXPECT_LE(fromFlood, SpeakerPorts::MostPacketsAtOnce / 40);
    EXPECT_EQ(heard.size() - size_t(fromFlood), size_t(speech.size()));
}

/// An administrator's listening, with the room's part played by the test.
class AdminRoomListenerTest : public OlderVoiceTest {
public:
    AdminRoomListenerTest() { Begin(); }

    void Begin() { Begin(first.Port() - 3); }
    void Begin(int port) {
        listener.reset();
        while (first.Receive()) {
        }
        sent.clear();
        notices.clear();
        listener.emplace(
            Localhost, port,
            AdminRoomListener::Callbacks{.sendControl = [this](const QString& text) { sent += text; },
                                         .playFrame =
                                             [this](const AdminRoomListener&, int speaker, const QByteArray& datagram) {
                                                 played.push_back({speaker, datagram});
                                                 return true;
                                             },
                                         .showNotice = [this](const QString& text) { notices += text; },
                                         .stopPlayback = [this](const AdminRoomListener&) { ++stops; }});
    }

    QString Request(const QString& enabled) const { return "~*!%lt2^" + Reply()[0] + '^' + enabled; }
    QStringList Reply(const QString& result = "1", const QString& id = "150", const QString& token = QString(64, 'a'),
                      const QString& speakers = "3") const {
        return {sent.value(0).section('^', 1, 1), result, id, token, speakers};
    }
    void Grant() {
        listener->HandleReply(Reply());
        client = Receive(first).source;
        first.Send("cno", client);
        EXPECT_TRUE(WaitFor([&] {
            listener->Tick(true);
            return notices.contains("شنود اتاق فعال شد.");
        }));
    }

    QStringList sent;
    QStringList notices;
    std::vector<Heard> played;
    int stops = 0;
    UdpEndpoint client;
    std::optional<AdminRoomListener> listener;
};

TEST_F(AdminRoomListenerTest, PlaysWhatIsFreshOnceTheRelayHasAnswered) {
    EXPECT_THAT(sent, ElementsAre(Request("True")));
    EXPECT_THAT(Reply()[0], SizeIs(32));
    listener->HandleReply(Reply());
    const UdpSocket::Datagram registration = Receive(first);
    EXPECT_EQ(registration.bytes, "cn2,150," + QByteArray(64, 'a'));
    client = registration.source;
    first.Send(ZVoipFrame::ToFrame(3, {"too early"}), client);
    first.Send("cno", client);
    const QByteArray old = ZVoipFrame::ToFrame(3, {"old"});
    const QByteArray fresh = ZVoipFrame::ToFrame(3, {"fresh"});
    for (size_t count = 0; count <= AdminRoomListener::MostFrames; ++count)
        first.Send(old, client);
    ASSERT_TRUE(WaitFor([&] { return listener->DroppedFrames() == 1; }));
    Advance(0.6);
    first.Send(fresh, client);
    ASSERT_TRUE(WaitFor([&] {
        listener->Tick(true);
        return !played.empty();
    }));
    EXPECT_THAT(played, ElementsAre(Heard{3, fresh}));
}

TEST_F(AdminRoomListenerTest, ARenewalKeepsItAndAnEndIsToldOnce) {
    Grant();
    sent.resize(1);
    Advance(10, 1);
    listener->Tick(true);
    EXPECT_THAT(sent, ElementsAre(Request("True"), Request("True")));
    listener->HandleReply(Reply());
    listener->HandleReply(Reply("0").mid(1));
    EXPECT_FALSE(listener->IsClosed());
    notices.clear();
    listener->Stop();
    listener->Stop();
    listener->Tick(false);
    EXPECT_THAT(sent, ElementsAre(Request("True"), Request("True"), Request("False")));
    EXPECT_THAT(notices, ElementsAre("شنود متوقف شد."));
    EXPECT_EQ(stops, 1);
}

TEST_F(AdminRoomListenerTest, AReplyThatDoesNotFitEndsIt) {
    const struct {
        QStringList fields;
        bool tellsRoom;
    } cases[] = {
        {{"0", "150", QString(64, 'a'), "3"}, false},      {{"-1", "150", QString(64, 'a'), "3"}, false},
        {{"yes", "150", QString(64, 'a'), "3"}, true},     {{"1", "99", QString(64, 'a'), "3"}, true},
        {{"1", "100000", QString(64, 'a'), "3"}, true},    {{"1", "150", QString(63, 'a'), "3"}, true},
        {{"1", "150", QString(63, 'a') + 'g', "3"}, true}, {{"1", "150", QString(64, 'a'), ""}, true},
        {{"1", "150", QString(64, 'a'), "128"}, true},     {{"1", "150", QString(64, 'a'), "3,3"}, true},
    };
    for (const auto& [fields, tellsRoom] : cases) {
        Begin();
        listener->HandleReply(Reply().first(1) + fields);
        EXPECT_TRUE(listener->IsClosed()) << fields.join('|').toStdString();
        EXPECT_THAT(sent, SizeIs(tellsRoom ? 2 : 1));
        EXPECT_THAT(notices, SizeIs(1));
    }
}

TEST_F(AdminRoomListenerTest, ARoomWithoutPortsIsNotListenedTo) {
    Begin(0);
    listener->HandleReply(Reply());
    EXPECT_TRUE(listener->IsClosed());
    EXPECT_THAT(sent, ElementsAre(Request("True"), Request("False")));
}

TEST_F(AdminRoomListenerTest, SilenceOfTheRoomOrItsRelayEndsIt) {
    const auto lasts = [&](double seconds) {
        Advance(seconds, 0.5);
        listener->Tick(true);
        return !listener->IsClosed();
    };
    EXPECT_TRUE(lasts(8));
    EXPECT_FALSE(lasts(0.5)) << "No grant.";

    Begin();
    Grant();
    EXPECT_TRUE(lasts(20));
    EXPECT_FALSE(lasts(0.5)) << "The relay has not answered again.";

    Begin();
    Grant();
    for (int second = 0; second < 25; second += 5) {
        ASSERT_TRUE(lasts(5));
        while (Receive(first).bytes.isEmpty()) {
        }
        first.Send("cno", client);
        ASSERT_TRUE(WaitFor([&] { return !first.Receive(); }));
    }
    EXPECT_FALSE(lasts(0.5)) << "No renewal.";
    EXPECT_THAT(notices, Contains("مجوز شنود تمدید نشد."));
}

} // namespace
} // namespace Dravelin
