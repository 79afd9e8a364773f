#include "tests/support/core/CoreTest.h"
#include "tests/voice/VoiceSamples.h"
#include "voice/wire/ZVoipFrame.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const SharedVoiceKey Key(KeyBytes());

QByteArray Hex(const char* text) {
    return QByteArray::fromHex(text);
}

struct Sample {
    SharedVoiceHeader header;
    QByteArray payload;
    /// Put together by hand, with the signature of another program.
    QByteArray packet;
};

QList<Sample> Samples() {
    const QUuid epoch("01020304-0506-0708-090a-0b0c0d0e0f10");
    const QByteArray speech = Hex("07000200 0100aa 0200bbcc");
    return {{{SharedVoiceKind::Audio, epoch, 0x1122334455667788, 7, 0x102, 11, 2, 0x33, -2},
             speech,
             Hex("4452563202030000 0403020106050807 090a0b0c0d0e0f10 8877665544332211 0700000002010000"
                 "000000000b000200 3300000000000000 feffffffffffffff 4b3e56d2b800c26c 093bc75b56d6a137") +
                 speech},
            {{SharedVoiceKind::Hello, epoch, 0x1122334455667788, 70'000, 1},
             {},
             Hex("4452563202010000 0403020106050807 090a0b0c0d0e0f10 8877665544332211 7011010001000000"
                 "0000000000000000 0000000000000000 0000000000000000 80fdbac24699529d dfcffff56563b177")}};
}

TEST(SharedVoiceWireTest, DatagramsHaveTheBytesOfTheFormat) {
    for (const Sample& sample : Samples()) {
        EXPECT_EQ(SharedVoiceWire::Encode(sample.header, sample.payload, Key).toHex(), sample.packet.toHex());
        EXPECT_EQ(SharedVoiceWire::TryRead(sample.packet), sample.header);
        EXPECT_TRUE(SharedVoiceWire::Authenticate(sample.packet, Key));
        EXPECT_TRUE(SharedVoiceWire::ValidatePayload(sample.header, sample.payload, 1, 2));
    }
}

TEST(SharedVoiceWireTest, AChangedByteOrAnotherKeyIsNoticed) {
    QByteArray otherKey = KeyBytes();
    otherKey.back() ^= 1;
    for (const Sample& sample : Samples()) {
        EXPECT_FALSE(SharedVoiceWire::Authenticate(sample.packet, SharedVoiceKey(otherKey)));
        for (qsizetype index = 0; index < sample.packet.size(); ++index) {
            QByteArray changed = sample.packet;
            changed[index] ^= 0x10;
            EXPECT_FALSE(SharedVoiceWire::Authenticate(changed, Key)) << index;
        }
    }
}

TEST(SharedVoiceWireTest, WhatHasNotTheShapeOfADatagramIsNotRead) {
    const QByteArray speech = Samples()[0].packet;
    const QByteArray hello = Samples()[1].packet;
    const auto with = [](QByteArray packet, int offset, QByteArray bytes) {
        return packet.replace(offset, bytes.size(), bytes);
    };
    const std::pair<const char*, QByteArray> cases[] = {
        {"nothing", {}},
        {"cut header", hello.first(79)},
        {"cut payload", speech.chopped(1)},
        {"spare byte", speech + '\0'},
        {"magic", with(hello, 0, "d")},
        {"version", with(hello, 4, "\3")},
        {"kind 0", with(hello, 5, Hex("00"))},
        {"kind 7", with(hello, 5, "\7")},
        {"reserved", with(hello, 7, "\1")},
        {"no epoch", with(hello, 8, QByteArray(16, '\0'))},
        {"no session", with(hello, 24, QByteArray(8, '\0'))},
        {"negative seat", with(hello, 35, Hex("80"))},
        {"no sequence", with(hello, 36, QByteArray(8, '\0'))},
        {"control with frames", with(hello, 46, "\1")},
        {"control with an anchor", with(hello, 48, "\1")},
        {"control with an offset", with(hello, 56, "\1")},
        {"speech without frames", with(speech, 46, Hex("0000"))},
        {"51 frames", with(speech, 46, "\x33")},
    };
    for (const auto& [name, packet] : cases)
        EXPECT_EQ(SharedVoiceWire::TryRead(packet), std::nullopt) << name;
}

TEST(SharedVoiceWireTest, TheWriterRefusesWhatTheReaderWould) {
    SharedVoiceHeader header = Samples()[0].header;
    const auto encode = [&](qsizetype length) {
        header.PayloadLength = quint16(length);
        return SharedVoiceWire::Encode(header, QByteArray(length, '\1'), Key).size();
    };
    EXPECT_EQ(encode(65'427), 65'507);
    EXPECT_THROW(encode(65'428), std::invalid_argument);
    EXPECT_THROW(encode(6), std::invalid_argument);
    EXPECT_THROW(SharedVoiceWire::Encode(header, QByteArray(7, '\1'), Key), std::invalid_argument);
}

TEST(SharedVoiceWireTest, APayloadHoldsExactlyWhatItsHeaderSays) {
    const auto isValid = [](const char* payload, int seat = 7, quint16 frames = 2) {
        const QByteArray bytes = Hex(payload);
        SharedVoiceHeader header = Samples()[0].header;
        header.Seat = seat;
        header.FrameCount = frames;
        header.PayloadLength = quint16(bytes.size());
        return SharedVoiceWire::ValidatePayload(header, bytes, 1, 3);
    };
    EXPECT_TRUE(isValid("07000200 0100aa 0200bbcc"));
    EXPECT_TRUE(isValid("07000100 0100aa", 7, 1));
    EXPECT_FALSE(isValid("07000100 0000", 7, 1)) << "empty frame";
    EXPECT_FALSE(isValid("07000200 0100aa 0000")) << "empty second frame";
    EXPECT_FALSE(isValid("07000200 0100aa 0200bbcc 00")) << "spare byte";
    EXPECT_FALSE(isValid("07000200 0100aa 0300bbcc")) << "frame past the end";
    EXPECT_FALSE(isValid("07000200 0100aa 02")) << "half a length";
    EXPECT_FALSE(isValid("08000200 0100aa 0200bbcc")) << "another seat";
    EXPECT_FALSE(isValid("07000300 0100aa 0200bbcc")) << "another count";
    EXPECT_FALSE(isValid("07000200 0100aa 0200bbcc", 65'543)) << "a seat of more than 16 bits";
    EXPECT_FALSE(isValid("07000400 0100aa 0100aa 0100aa 0100aa", 7, 4)) << "more than the session allows";
}

TEST(ZVoipFrameTest, HasTheBytesOfTheOlderFormat) {
    const QByteArrayList packets{QByteArray(10, 'a'), QByteArray(20, 'b'), QByteArray(30, 'c')};
    const QByteArray frame = ZVoipFrame::ToFrame(4, packets);
    EXPECT_EQ(frame.size(), 70);
    EXPECT_EQ(frame, Hex("04000300 0a00") + packets[0] + Hex("1400") + packets[1] + Hex("1e00") + packets[2]);
    EXPECT_EQ(ZVoipFrame::fromFrame(frame), packets);
    for (qsizetype length = 0; length < frame.size(); ++length)
        EXPECT_THAT(ZVoipFrame::fromFrame(frame.first(length)), IsEmpty()) << length;

    EXPECT_EQ(ZVoipFrame::Registration(7), "cnn,    7");
    EXPECT_EQ(ZVoipFrame::Registration(16), "cnn,   16");
}

TEST(SharedVoiceSessionTest, ASoundSessionGivesWhatTheTransportNeeds) {
    const QHostAddress server("127.0.0.1");
    SharedVoiceSession session = SampleSession();
    session.sessionId = "18446744073709551615";
    session.host = "::ffff:127.0.0.1";
    const auto access = session.TryValidate(server);
    ASSERT_TRUE(access);
    EXPECT_EQ(access->epoch, QUuid("{01020304-0506-0708-090a-0b0c0d0e0f10}"));
    EXPECT_EQ(access->identity, ~quint64(0));
    EXPECT_EQ(access->relay, (UdpEndpoint{server, 40'000}));
    EXPECT_EQ(QByteArrayView(access->secret.Bytes(), SharedVoiceKey::Size), KeyBytes());
}

TEST(SharedVoiceSessionTest, EveryValueIsChecked) {
    using Session = SharedVoiceSession;
    using Change = std::function<void(Session&)>;
    const auto isValid = [](const Change& change) {
        Session session = SampleSession();
        change(session);
        return session.TryValidate(QHostAddress("127.0.0.1")).has_value();
    };
    const Change accepted[] = {
        [](Session& each) { each.maxPacketBytes = 87; },
        [](Session& each) { each.maxPacketBytes = 65'507; },
        [](Session& each) { each.maxPacketAgeMilliseconds = 1; },
        [](Session& each) { each.maxPacketAgeMilliseconds = 60'000; },
        [](Session& each) { each.endpointTimeoutSeconds = 26; },
        [](Session& each) { each.maxFramesPerPacket = 50; },
        [](Session& each) { each.canTransmit = false, each.seat = 70'000; },
    };
    const Change refused[] = {
        [](Session& each) { each = {}; },
        [](Session& each) { each.version = 2; },
        [](Session& each) { each.mode = "PerStream"; },
        [](Session& each) { each.orderedSessionIds = false; },
        [](Session& each) { each.headerBytes = 64; },
        [](Session& each) { each.voiceProtocolVersion = 1; },
        [](Session& each) { each.payloadFormat.clear(); },
        [](Session& each) { each.codec = 2; },
        [](Session& each) { each.frameDurationMs = 40; },
        [](Session& each) { each.maxPacketBytes = 86; },
        [](Session& each) { each.maxPacketBytes = 65'508; },
        [](Session& each) { each.maxPacketAgeMilliseconds = 0; },
        [](Session& each) { each.maxPacketAgeMilliseconds = 60'001; },
        [](Session& each) { each.keepAliveSeconds = 0; },
        [](Session& each) { each.endpointTimeoutSeconds = 25; },
        [](Session& each) { each.endpointTimeoutSeconds = 3601; },
        [](Session& each) { each.minFramesPerPacket = 0; },
        [](Session& each) { each.minFramesPerPacket = 6; },
        [](Session& each) { each.maxFramesPerPacket = 4; },
        [](Session& each) { each.maxFramesPerPacket = 51; },
        [](Session& each) { each.seat = -1; },
        [](Session& each) { each.seat = 70'000; },
        [](Session& each) { each.port = 0; },
        [](Session& each) { each.port = 65'536; },
        [](Session& each) { each.sessionId = "0"; },
        [](Session& each) { each.sessionId = "+5"; },
        [](Session& each) { each.sessionId = " 5"; },
        [](Session& each) { each.sessionId = "18446744073709551616"; },
        [](Session& each) { each.sessionId = "۵"; },
        [](Session& each) { each.roomEpoch.remove('-'); },
        [](Session& each) { each.roomEpoch = '{' + each.roomEpoch + '}'; },
        [](Session& each) { each.roomEpoch = QUuid().toString(QUuid::WithoutBraces); },
        [](Session& each) { each.host = "127.0.0.2"; },
        [](Session& each) { each.host = "localhost"; },
        [](Session& each) { each.key.clear(); },
        [](Session& each) { each.key = KeyBytes().first(31).toBase64(); },
        [](Session& each) { each.key = (KeyBytes() + '\0').toBase64(); },
        [](Session& each) { each.key[0] = '!'; },
        [](Session& each) { each.key = each.key.leftJustified(65, '='); },
    };
    for (size_t index = 0; index < std::size(accepted); ++index)
        EXPECT_TRUE(isValid(accepted[index])) << index;
    for (size_t index = 0; index < std::size(refused); ++index)
        EXPECT_FALSE(isValid(refused[index])) << index;
    for (const char* nobody : {"0.0.0.0", "::ffff:0.0.0.0", "::", "255.255.255.255"}) {
        Session session = SampleSession();
        session.host = nobody;
        EXPECT_FALSE(session.TryValidate(QHostAddress(nobody))) << nobody;
    }
}

} // namespace
} // namespace Dravelin
