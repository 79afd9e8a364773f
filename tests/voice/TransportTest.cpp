#include "core/Time.h"
#include "tests/support/core/CoreTest.h"
#include "tests/voice/VoiceSamples.h"
#include "voice/link/SharedVoiceTransport.h"

namespace Dravelin {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using State = SharedVoiceTransportState;

const QHostAddress Localhost("127.0.0.1");

struct Heard {
    SharedVoiceHeader header;
    QByteArray payload;
};

/// Plays the relay, with a socket of its own.
class SharedVoiceTransportTest : public CoreTest {
public:
    SharedVoiceTransportTest() { session.port = relay.Port(); }

    SharedVoiceTransport& Begin(std::function<bool()> permission = {}) {
        transport.reset();
        while (relay.Receive()) {
        }
        transport.emplace(session, Localhost, std::move(permission));
        transport->Start();
        return *transport;
    }
    /// Begins, and lets the client in.
    SharedVoiceTransport& Register(std::function<bool()> permission = {}) {
        Begin(std::move(permission));
        hello = Hear(SharedVoiceKind::Hello).header;
        Acknowledge(hello);
        EXPECT_TRUE(WaitFor([&] { return transport->IsRegistered(); }));
        return *transport;
    }

    /// The next datagram of this kind; others are passed over.
    Heard Hear(SharedVoiceKind kind) {
        Heard heard;
        EXPECT_TRUE(WaitFor([&] {
            const auto datagram = relay.Receive();
            const auto header = datagram ? SharedVoiceWire::TryRead(datagram->bytes) : std::nullopt;
            if (!header || header->Kind != kind)
                return false;
            EXPECT_TRUE(SharedVoiceWire::Authenticate(datagram->bytes, key));
            client = {Localhost, datagram->source.port};
            heard = {*header, datagram->bytes.sliced(SharedVoiceWire::HeaderBytes).toByteArray()};
            return true;
        }));
        return heard;
    }
    void Tell(const SharedVoiceHeader& header, const QByteArray& payload = {}) {
        relay.Send(SharedVoiceWire::Encode(header, payload, key), client);
    }
    void Acknowledge(SharedVoiceHeader control) {
        control.Kind = control.Kind == SharedVoiceKind::Hello ? SharedVoiceKind::HelloAck : SharedVoiceKind::Pong;
        Tell(control);
    }
    /// Speech of another seat that begins right now.
    SharedVoiceHeader Speech(int seat, quint64 sessionId, quint64 sequence) const {
        return {SharedVoiceKind::RelayAudio,        hello.RoomEpoch, sessionId, seat, sequence, 0, 1, hello.Sequence,
                (Time::Steady() - registered) / 1us};
    }
    void Say(SharedVoiceHeader header, const QByteArray& frame = "x") {
        const QByteArray payload = Payload(header.Seat, {frame});
        header.PayloadLength = quint16(payload.size());
        Tell(header, payload);
    }
    /// Waits until the client has dealt with so many datagrams in all.
    [[nodiscard]] bool WaitToReceive(quint64 count) {
        return WaitFor([&] { return transport->Snapshot().ReceivedDatagrams >= count; });
    }
    std::vector<quint64> Drain(int maximum = 64) {
        std::vector<quint64> sequences;
        transport->DrainReceived(maximum, [&](const auto& frame) { sequences.push_back(frame.Sequence); });
        return sequences;
    }

    const SharedVoiceKey key{KeyBytes()};
    UdpSocket relay{Localhost};
    SharedVoiceSession session = SampleSession();
    UdpEndpoint client;
    /// What the client was let in for, and when.
    SharedVoiceHeader hello;
    const std::chrono::nanoseconds registered = Time::Steady();
    std::optional<SharedVoiceTransport> transport;
};

TEST_F(SharedVoiceTransportTest, RegistersKeepsAliveAndComesBackAfterASilence) {
    Begin();
    EXPECT_EQ(Hear(SharedVoiceKind::Hello).header,
              (SharedVoiceHeader{SharedVoiceKind::Hello, QUuid(session.roomEpoch), 1000, 3, 1}));
    EXPECT_EQ(transport->State(), State::Registering);
    Advance(1);
    const SharedVoiceHeader second = Hear(SharedVoiceKind::Hello).header;
    EXPECT_EQ(second.Sequence, 2u);
    Acknowledge(second);
    ASSERT_TRUE(WaitFor([&] { return transport->IsRegistered(); }));

    Advance(2);
    Acknowledge(Hear(SharedVoiceKind::Ping).header);
    ASSERT_TRUE(WaitToReceive(2));
    EXPECT_EQ(transport->State(), State::Ready);

    Advance(session.endpointTimeoutSeconds, session.endpointTimeoutSeconds);
    const SharedVoiceHeader again = Hear(SharedVoiceKind::Hello).header;
    EXPECT_EQ(transport->State(), State::Reconnecting);
    EXPECT_STREQ(transport->FailureCode(), "");
    Acknowledge(again);
    EXPECT_TRUE(WaitFor([&] { return transport->IsRegistered(); }));
    EXPECT_STREQ(transport->FailureCode(), "");
}

TEST_F(SharedVoiceTransportTest, ASilentRelayIsNoticedHoweverLongTheSessionMayPause) {
    session.endpointTimeoutSeconds = 3600;
    const auto datagramsUntilFailure = [&] {
        int count = 0;
        for (; !*transport->FailureCode(); ++count) {
            Advance(2);
            EXPECT_TRUE(WaitFor([&] { return relay.Receive().has_value(); }));
        }
        EXPECT_STREQ(transport->FailureCode(), SharedVoiceTransport::RegistrationTimeout);
        EXPECT_EQ(transport->State(), State::Reconnecting);
        return count;
    };
    Begin();
    EXPECT_LE(datagramsUntilFailure(), 10);
    Register();
    EXPECT_LE(datagramsUntilFailure(), 10);
}

TEST_F(SharedVoiceTransportTest, OnlyTheRelaysOwnAnswerInTimeCounts) {
    Begin();
    hello = Hear(SharedVoiceKind::Hello).header;
    SharedVoiceHeader answer = hello;
    answer.Kind = SharedVoiceKind::HelloAck;
    const auto with = [&](auto SharedVoiceHeader::* field, auto value) {
        SharedVoiceHeader changed = answer;
        changed.*field = value;
        return SharedVoiceWire::Encode(changed, {}, key);
    };
    const QByteArray good = SharedVoiceWire::Encode(answer, {}, key);
    const QByteArray bad[] = {
        "cno",
        good.chopped(1),
        SharedVoiceWire::Encode(answer, {}, SharedVoiceKey(KeyBytes().replace(0, 1, "!"))),
        with(&SharedVoiceHeader::Kind, SharedVoiceKind::Pong),
        with(&SharedVoiceHeader::Kind, SharedVoiceKind::Hello),
        with(&SharedVoiceHeader::RoomEpoch, QUuid(1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1)),
        with(&SharedVoiceHeader::SessionId, quint64(1001)),
        with(&SharedVoiceHeader::Seat, 4),
        with(&SharedVoiceHeader::Sequence, quint64(2)),
    };
    for (const QByteArray& each : bad)
        relay.Send(each, client);
    UdpSocket stranger(Localhost);
    stranger.Send(good, client);
    ASSERT_TRUE(WaitToReceive(std::size(bad) + 1));
    EXPECT_EQ(transport->Snapshot().RejectedPackets, std::size(bad) + 1);

    Advance(0.25);
    relay.Send(good, client);
    ASSERT_TRUE(WaitToReceive(std::size(bad) + 2));
    EXPECT_EQ(transport->State(), State::Registering);
}

TEST_F(SharedVoiceTransportTest, SpeechLeavesSignedAndDatedByTheLastAnswer) {
    Register();
    Advance(0.05);
    const auto created = Time::Steady();
    Advance(0.1);
    const QByteArray speech = Payload(3, {"one", "two"});
    EXPECT_TRUE(transport->TrySendAudio(speech, 2, created));
    const Heard heard = Hear(SharedVoiceKind::Audio);
    EXPECT_EQ(heard.payload, speech);
    EXPECT_EQ(heard.header, (SharedVoiceHeader{SharedVoiceKind::Audio, hello.RoomEpoch, 1000, 3, 2,
                                               quint16(speech.size()), 2, hello.Sequence, 50'000}));
}

TEST_F(SharedVoiceTransportTest, SpeechIsDatedAnewRightAfterASlowAnswer) {
    Register();
    quint64 answers = 1;
    const auto answerNextPing = [&](double delay) {
        const SharedVoiceHeader ping = Hear(SharedVoiceKind::Ping).header;
        Advance(delay);
        Acknowledge(ping);
        EXPECT_TRUE(WaitToReceive(++answers));
        return ping.Sequence;
    };
    // The second comes too late to count.
    for (const double delay : {0.2, 0.3}) {
        SCOPED_TRACE(delay);
        Advance(2);
        answerNextPing(delay);
        answerNextPing(0);
    }

    // Where all answers are slow, further ones would not help.
    Advance(2);
    answerNextPing(0.2);
    const quint64 last = answerNextPing(0.2);
    ASSERT_TRUE(transport->TrySendAudio(Payload(3, {"x"}), 1, Time::Steady()));
    EXPECT_EQ(Hear(SharedVoiceKind::Audio).header.Sequence, last + 1);
}

TEST_F(SharedVoiceTransportTest, TheFirstSpeechWakesTheFramesThatTakeIt) {
    Register();
    ASSERT_FALSE(BackgroundWork::Any());
    Say(Speech(4, 7, 1));
    // WaitFor would take the call away.
    while (transport->Snapshot().AcceptedAudio == 0)
        std::this_thread::yield();
    EXPECT_TRUE(BackgroundWork::Any());
}

TEST_F(SharedVoiceTransportTest, UnfitSpeechIsNotTaken) {
    session.maxFramesPerPacket = 5;
    Begin();
    const QByteArray speech = Payload(3, {"x"});
    EXPECT_FALSE(transport->TrySendAudio(speech, 1, Time::Steady())) << "not registered";
    Register();
    Advance(0.3);
    const auto now = Time::Steady();
    EXPECT_FALSE(transport->TrySendAudio(speech, 1, now - 250ms)) << "too old";
    EXPECT_FALSE(transport->TrySendAudio(speech, 1, now + 1ms)) << "from the future";
    EXPECT_FALSE(transport->TrySendAudio(speech, 2, now)) << "another count";
    EXPECT_FALSE(transport->TrySendAudio(Payload(4, {"x"}), 1, now)) << "another seat";
    EXPECT_FALSE(transport->TrySendAudio(Payload(3, QByteArrayList(6, "x")), 6, now)) << "too many frames";
    EXPECT_FALSE(transport->TrySendAudio(Payload(3, {QByteArray(1200, 'x')}), 1, now)) << "too long";
    EXPECT_TRUE(transport->TrySendAudio(speech, 1, now));

    session.canTransmit = false;
    Register();
    EXPECT_FALSE(transport->TrySendAudio(speech, 1, Time::Steady())) << "a listener";
}

TEST_F(SharedVoiceTransportTest, WhatWaitsWhenTheRightIsTakenNeverLeaves) {
    // The right goes between queueing and sending.
    std::atomic<int> permissions = 1;
    Register([&] { return permissions-- > 0; });
    ASSERT_TRUE(transport->TrySendAudio(Payload(3, {"secret"}), 1, Time::Steady()));
    ASSERT_TRUE(WaitFor([&] { return permissions < 0; }));
    EXPECT_FALSE(transport->TrySendAudio(Payload(3, {"refused"}), 1, Time::Steady()));
    transport->InvalidateOutgoingAudio();

    permissions = 1'000'000;
    ASSERT_TRUE(transport->TrySendAudio(Payload(3, {"free"}), 1, Time::Steady()));
    EXPECT_EQ(Hear(SharedVoiceKind::Audio).payload, Payload(3, {"free"}));
    EXPECT_EQ(transport->Snapshot().SentAudio, 1u);
}

TEST_F(SharedVoiceTransportTest, SpeechIsHeardOnceAndInOrder) {
    Register();
    for (const quint64 sequence : {100, 99, 37, 36, 99})
        Say(Speech(5, 7, sequence));
    ASSERT_TRUE(WaitToReceive(6));
    Advance(0.02);
    EXPECT_THAT(Drain(), ElementsAre(37, 99, 100));
    Say(Speech(5, 7, 98));
    Say(Speech(5, 6, 200));
    ASSERT_TRUE(WaitToReceive(8));
    Advance(0.02);
    EXPECT_THAT(Drain(), IsEmpty());
    EXPECT_EQ(transport->Snapshot().ReplayDrops, 4u);

    // A speaker who was granted a new session begins anew.
    Say(Speech(5, 7, 101));
    Say(Speech(5, 8, 1));
    ASSERT_TRUE(WaitToReceive(10));
    Advance(0.02);
    EXPECT_THAT(Drain(), ElementsAre(1));
}

TEST_F(SharedVoiceTransportTest, ForeignAndLateSpeechIsDropped) {
    Register();
    Advance(0.3);
    const SharedVoiceHeader good = Speech(5, 7, 1);
    const auto with = [&](auto SharedVoiceHeader::* field, auto value) {
        SharedVoiceHeader changed = good;
        changed.*field = value;
        return changed;
    };
    Say(with(&SharedVoiceHeader::Seat, 3));
    Say(with(&SharedVoiceHeader::SessionId, quint64(1000)));
    Say(with(&SharedVoiceHeader::Kind, SharedVoiceKind::Audio));
    Say(with(&SharedVoiceHeader::TimeAnchorId, quint64(99)));
    Say(with(&SharedVoiceHeader::RelativeMicroseconds, qint64(40'000)));
    Say(with(&SharedVoiceHeader::RelativeMicroseconds, qint64(1'000'000)));
    Say(with(&SharedVoiceHeader::RelativeMicroseconds, std::numeric_limits<qint64>::min()));
    ASSERT_TRUE(WaitToReceive(8));
    const auto counters = transport->Snapshot();
    EXPECT_EQ(counters.RejectedPackets, 3u);
    EXPECT_EQ(counters.ReceiveDrops, 4u);

    // It grows too old while nobody takes it.
    Say(good);
    ASSERT_TRUE(WaitToReceive(9));
    EXPECT_EQ(transport->Snapshot().AcceptedAudio, 1u);
    Advance(0.25);
    EXPECT_THAT(Drain(), IsEmpty());
}

TEST_F(SharedVoiceTransportTest, ALoneFrameWaitsForAnEarlierOne) {
    Register();
    Say(Speech(5, 7, 2));
    ASSERT_TRUE(WaitToReceive(2));
    EXPECT_THAT(Drain(), IsEmpty());
    Say(Speech(5, 7, 1));
    ASSERT_TRUE(WaitToReceive(3));
    Advance(0.02);
    EXPECT_THAT(Drain(1), ElementsAre(1));
    EXPECT_THAT(Drain(), ElementsAre(2));
}

TEST_F(SharedVoiceTransportTest, AFloodStaysBounded) {
    session.maxPacketBytes = UdpSocket::LargestDatagram;
    Register();
    quint64 received = 1;
    for (quint64 sequence = 1; sequence <= 4; ++sequence) {
        Say(Speech(5, 7, sequence));
        ASSERT_TRUE(WaitToReceive(++received));
    }
    Advance(0.02);
    EXPECT_THAT(Drain(), ElementsAre(2, 3, 4));

    for (int seat = 10; seat < 15; ++seat) {
        Say(Speech(seat, 7, quint64(seat)), QByteArray(60'000, 'x'));
        ASSERT_TRUE(WaitToReceive(++received));
        Advance(0.005);
    }
    const auto waiting = transport->Snapshot();
    EXPECT_EQ(waiting.SpeakerStates, 6);
    EXPECT_EQ(waiting.PendingReceivePackets, 4);
    EXPECT_GT(waiting.PendingReceiveBytes, 240'000);
    Advance(0.02);
    EXPECT_THAT(Drain(), ElementsAre(11, 12, 13, 14));

    for (int seat = 100; transport->IsRegistered() && seat < 300; ++seat) {
        Say(Speech(seat, 7, 1));
        ASSERT_TRUE(WaitToReceive(++received));
    }
    EXPECT_EQ(transport->State(), State::Faulted);
    EXPECT_STREQ(transport->FailureCode(), "session-renewal-required");
    EXPECT_EQ(transport->Snapshot().AcceptedAudio, 4 + 5 + SharedVoiceTransport::SpeakerLimit - 6);
    EXPECT_TRUE(WaitFor([&] { return transport->IsComplete(); }));
}

TEST_F(SharedVoiceTransportTest, AStoppedTransportIsSilentForGood) {
    Register();
    Say(Speech(5, 7, 1));
    ASSERT_TRUE(WaitToReceive(2));
    transport->Stop();
    transport->RequestRegistration();
    EXPECT_EQ(transport->State(), State::Stopped);
    EXPECT_FALSE(transport->TrySendAudio(Payload(3, {"x"}), 1, Time::Steady()));
    EXPECT_THAT(Drain(), IsEmpty());
    EXPECT_TRUE(WaitFor([&] { return transport->IsComplete(); }));
    EXPECT_THROW(transport->Start(), std::logic_error);
}

TEST_F(SharedVoiceTransportTest, RefusesASessionForAnotherServer) {
    EXPECT_THROW(SharedVoiceTransport(session, QHostAddress("127.0.0.2")), std::invalid_argument);
}

} // namespace
} // namespace Dravelin
