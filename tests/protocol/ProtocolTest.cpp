/*
 * Follows protocol text from the byte stream up to typed records. Frames cut the stream into UTF-8
 * texts, grammars split a text into a code and its fields, and records are read from those fields
 * or from JSON inside one of them. The builders are checked against exact strings, since both ends
 * must agree on every character. Further tests cover what a log may show and the strict lobby
 * envelope.
 */
#include "protocol/messages/Message.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/messages/ZFrame.h"
#include "protocol/rooms/LobbyWire.h"
#include "protocol/rooms/RoomDefenation.h"
#include "protocol/rooms/RoomServerRecived.h"
#include "protocol/rooms/RoomUser.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

// Collects what a frame reader delivers, with "?" for a body that is not valid UTF-8. The callback
// holds this object's address, so a Reader must stay where it was built.
struct Reader {
    explicit Reader(qsizetype largest = ZFrame::LargestFromServer) : frames(largest) {
        frames.OnPacketRecived = [this](QByteArrayView body) { texts.append(ZFrame::Decode(body).value_or("?")); };
    }
    ZFrame frames;
    QStringList texts;
};

TEST(Frames, CountTheBytesLittleEndian) {
    // The four-byte length counts UTF-8 bytes, not characters: one for the Latin letter and two
    // for the Persian one make 3.
    EXPECT_EQ(ZFrame::ToFrame(u"aش"), QByteArray("\x03\0\0\0a\xd8\xb4", 7));
}

TEST(Frames, ArriveInAnySplit) {
    // Includes an empty body, a length of 300 that needs a second length byte, and a genuine
    // U+FFFD, which must not be taken for a decoding failure.
    const QStringList texts{"سلام 🙂", "", QString(300, u'x'), "\uFFFD"};
    QByteArray bytes;
    for (const QString& text : texts)
        bytes += ZFrame::ToFrame(text);
    // Tries each chunk size from single bytes to the whole stream, so a cut falls inside headers,
    // inside characters and between frames.
    for (qsizetype size = 1; size <= bytes.size(); ++size) {
        Reader reader;
        for (qsizetype at = 0; at < bytes.size(); at += size)
            ASSERT_TRUE(reader.frames.FromFrame(bytes.mid(at, size)));
        ASSERT_EQ(reader.texts, texts) << size;
    }
}

TEST(Frames, AnImpossibleLengthBreaksTheStreamForGood) {
    // The limit is 5 bytes, so the header of four 0xFF bytes and the 6-byte text both break it.
    for (const QByteArray& bad : {QByteArray(4, '\xff'), ZFrame::ToFrame(u"123456")}) {
        Reader reader(5);
        // The call fails, yet the sound frame in front of the bad one has already been delivered.
        EXPECT_FALSE(reader.frames.FromFrame(ZFrame::ToFrame(u"12345") + bad));
        // A sound frame no longer helps: with the length lost, nobody can tell where the next
        // frame starts.
        EXPECT_FALSE(reader.frames.FromFrame(ZFrame::ToFrame(u"x")));
        EXPECT_THAT(reader.texts, ElementsAre("12345"));
    }
}

TEST(Frames, InvalidUtf8IsNoText) {
    // In turn: a byte that never occurs in UTF-8, a cut-off character, an overlong form and an
    // encoded surrogate.
    for (const char* bad : {"\xff", "a\xd8", "\xc0\xaf", "\xed\xa0\x80"})
        EXPECT_FALSE(ZFrame::Decode(QByteArray(bad)));
}

TEST(Codes, EveryCodeAndTypeIsListedOnce) {
    const auto expectUnique = [](auto rows) {
        const CodeIndex index(rows);
        for (const auto& row : rows) {
            // Compares addresses, not contents. If two rows shared a code or a type, one of them
            // would get the other's address back.
            EXPECT_EQ(index.Find(QString(row.text)), &row) << row.text;
            EXPECT_EQ(index.Find(row.type), &row) << row.text;
        }
    };
    expectUnique(RoomCodes());
    expectUnique(MatchCodes());
    expectUnique(GameCodes());
}

TEST(Builders, WriteWhatOtherServersExpect) {
    // Free text loses its separators, so "a^b" arrives as "ab" and can't open a new field. Truth
    // values are written True and False, an empty last field keeps its separator, and a code
    // without fields still ends in one.
    const std::pair<QString, QString> cases[] = {
        {Message::CreateMessageAdminRequest(), "~*!%arq^"},
        {Message::CreateMessageSetAsGod("ali", {}), "~*!%sag^ali^"},
        {Message::CreateMessageBannLimitPlayer("ali", 12, true, "a^b"), "~*!%blp^ali^12^True^ab"},
        {Message::CreateMessageSetBoostMic(1, 5), "~*!%sbm^1^5"},
        {Message::CreateMessagesetAge(30, 5), "~*!%sae^30^5"},
        {Message::CreateMessageBlockSendTextMessage(2, false), "~*!%bsm^2^False"},
        {Message::CreateMessageUserBannedList(), "~*!%ubl^[]"},
        {Message::CreateMessageInteractionCapabilities(), "~*!%icp^1"},
        {Message::CreateMessageInteractionCapabilities(12, true), "~*!%icp^2^12"},
        {Message::CreateMessageVoiceTransportSession(true), "~*!%vcs^renew"},
        {Message::CreateMessageListenToRoom2(true, "r1"), "~*!%lt2^r1^True"},
        {Message::CreateMessageCreateRoom("n", "u", 2, false, "p", "d", GameType::CustomRoom, 3, 75, 1, 21, 22, 23, 24,
                                          25, 26, 27, 28, 0, false, true, 9, false),
         "~*!%crm^n^u^2^False^p^d^0^3^75^1^21^22^23^24^25^26^27^28^0^False^True^9^False"},
        {MessageGame::CreateMessageFireTakavar(3), "frK`3"},
        {MessageGame::CreateMessageKhalSelah(3), "Khs`3"},
        {MessageGame::CreateMessageNatoiiSherlook(3, -1), "ntS`3`-1"},
        {MessageGame::CreateMessageReportAnswer(1, 2, true), "rpa`1`2`True"},
        {MessageGame::Create(MessageGameType::textMessageAllPlayer, "a`b^c", ""), "txa`abc`"},
        {MatchGrammar().Create(MatchMessageType::Ping), "#$%png,"},
    };
    for (const auto& [built, expected] : cases)
        EXPECT_EQ(built, expected);
}

TEST(Translators, SplitCodeAndFields) {
    QStringList Params;
    // The numbers pin the enum values, so inserting a type in the middle shows up here. A
    // separator at the end gives this code an empty last field, whereas cnn below takes no fields
    // and yields none.
    EXPECT_EQ(int(Message::TranslateMessage(u"~*!%sag^ali^", Params)), 50);
    EXPECT_THAT(Params, ElementsAre("ali", ""));
    EXPECT_EQ(int(Message::TranslateMessage(u"~*!%cnn^", Params)), 3);
    EXPECT_THAT(Params, IsEmpty());
    // The last one only begins like a known code; the whole code has to match.
    for (const char16_t* unknown : {u"", u"cnn^", u"~*!%CNN^", u"~*!%rmstatex^1"})
        EXPECT_EQ(Message::TranslateMessage(unknown, Params), MessageType::Unknown);

    // Empty fields keep their place and "null" stays plain text.
    EXPECT_EQ(int(MessageGame::TranslateMessage(u"csp`1``null", Params)), 53);
    EXPECT_THAT(Params, ElementsAre("1", "", "null"));
    EXPECT_EQ(int(MessageGame::TranslateMessage(u"cap", Params)), 37);
    EXPECT_THAT(Params, IsEmpty());
    EXPECT_EQ(int(MessageGame::TranslateMessage(u"frk`1", Params)), 45);
    EXPECT_EQ(MessageGame::NameOf(MessageGameType(94)), "NatoiiSherlook");
}

TEST(Translators, PassOverWhatANewerServerAdds) {
    const auto typeOf = [](const char* text, Sender sender) {
        return Message::Grammar().Parse(Message::CharsVallidator + QString(text), sender).type;
    };
    // Extra fields at the end are ignored for these codes, so a newer server can add to them.
    for (const char* text : {"are^1^0^x", "cnn^hello", "jra^3^1", "crr^1^50^x", "rmstate^e30=^x"})
        EXPECT_NE(typeOf(text, Sender::Server), MessageType::Unknown) << text;
    // Missing or mistyped fields are still refused, and so is an extra field after vcs or lr2,
    // even from the server.
    for (const char* text : {"jra^", "jra^x^3", "are^1^x", "vcs^{}^x", "lr2^1^1^1^key^[]^x"})
        EXPECT_EQ(typeOf(text, Sender::Server), MessageType::Unknown) << text;
    // The leniency depends on the sender: the same kind of extra field is refused from a client.
    EXPECT_EQ(typeOf("lik^3^x", Sender::Client), MessageType::Unknown);
}

TEST(Logging, NeverShowsASecret) {
    // Secret-bearing messages are cut down to a code or a fixed note, and this holds for one
    // wrapped inside gcm too. An unknown code may carry anything, so only its length is logged.
    const std::pair<QString, QString> cases[] = {
        {"~*!%lik^3", "~*!%lik^3"},
        {"~*!%vcs^SECRET", "vcs [protected]"},
        {"~*!%gcm^ixs`SECRET", "[protected interaction]"},
        {"~*!%rmack^SECRET", "[protected interaction]"},
        {"~*!%ath^u^SECRET", "ath"},
        {"~*!%lr2^1^1^1^SECRET^[]", "lr2"},
        {"~*!%new^SECRET", "[unknown message of 14 characters]"},
    };
    for (const auto& [message, logged] : cases)
        EXPECT_EQ(Message::ForLog(message), logged);
    EXPECT_EQ(MatchGrammar().ForLog(u"#$%jtr,1,room,host,1,SECRET"), "jtr");
}

TEST(Records, AMemberCarriesSeparatorsInItsNameAndMayComeWithNulls) {
    // The name contains both field separators and a backslash. The JSON must still come back as
    // field 0 in one piece.
    const RoomUser user{.IdInRoom = 2, .Username = "ali", .DisplayName = "^_^ `x` \\^"};
    const QString message = Message::Create(MessageType::UserAddedToRoom, ToWireJson(user));
    EXPECT_EQ(ParseRecord<RoomUser>(Message::Grammar().Parse(message, Sender::Server).Text(0)), user);
    // Nulls read like absent members, and the unknown one is skipped.
    EXPECT_EQ(ParseRecord<RoomUser>(R"({"IdInRoom":2,"Username":"ali","DisplayName":null,"GroupCode":null,"New":1})"),
              (RoomUser{.IdInRoom = 2, .Username = "ali"}));
}

TEST(Records, ARoomHasTwentyTwoFields) {
    const QString text =
        "room|7|False|12|3|10.0.0.1|9000|ali|2|علی|9100|9200|0|1|0f8fad5b-d9cb-469f-a165-70867728950e|4|75|310|18|<b>اتاق</b>|1|True";
    const auto room = RoomDefenation::Parse(text);
    ASSERT_TRUE(room);
    EXPECT_EQ(room->ToText(), text);
    const RoomDetails details = room->ToDetails();
    EXPECT_EQ(std::tuple(details.Port, details.UdpSenderPort, details.phase, details.Score, details.GameCount),
              std::tuple(9000, 9100, Phase::Game, 310, 18));
    EXPECT_EQ(ParseRecord<RoomDetails>(WriteRecord(details)), details);

    // In turn: nothing, 23 fields, 21 fields, a port above 65535, and a value of 3 where the sound
    // text has 1.
    for (const QString& damaged : {QString(), text + "|", text.section(u'|', 1),
                                   QString(text).replace("|9000|", "|70000|"), QString(text).replace("|0|1|", "|0|3|")})
        EXPECT_FALSE(RoomDefenation::Parse(damaged)) << damaged.toStdString();
}

TEST(Records, AnOfferHasItsFieldsInTheAgreedOrder) {
    // The sender port 9100 comes second of the two UDP ports here, but first in the room text
    // above; swapping them would still parse.
    const auto offer = RoomServerRecived::From(
        MatchGrammar().Parse(u"#$%jtr,5,room,10.0.0.1,9000,key,9200,9100,16000,2,True,False,0.5,8", Sender::Server));
    EXPECT_EQ(offer, (RoomServerRecived{.ID = 5,
                                        .name = "room",
                                        .IP = "10.0.0.1",
                                        .Port = 9000,
                                        .Password = "key",
                                        .UdpReciverPort = 9200,
                                        .UdpSenderPort = 9100,
                                        .VoipBitrate = 16000,
                                        .VoipFrameCount = 2,
                                        .VoipGainProcess = true,
                                        .VoipBuferprecent = 0.5,
                                        .VoipBuferLength = 8}));
}

TEST(LobbyEnvelope, IsStrictAndBounded) {
    const LobbyReply reply{.Version = 1, .RequestId = QUuid::createUuid(), .Data = {{"a", "ش"}}};
    const auto back = LobbyWire::Decode<LobbyReply>(LobbyWire::Encode(reply));
    EXPECT_EQ(back.RequestId, reply.RequestId);
    EXPECT_EQ(back.Data, reply.Data);

    // 12,000 letters of two bytes are 24,000 bytes even before the JSON around them.
    EXPECT_THAT([] { LobbyWire::Encode(LobbyRequest{.Operation = QString(12'000, u'ش')}); },
                ThrowsMessage<JsonError>(HasSubstr("too large")));
    // 32,004 is a multiple of four, so the long text has a proper Base64 length and is refused for
    // its size.
    for (const QString& encoded : {QString(), QString("*"), QString(32'004, u'A')})
        EXPECT_THAT([&] { LobbyWire::Decode<LobbyReply>(encoded); },
                    ThrowsMessage<JsonError>(HasSubstr("Invalid public")));
    // Unlike the records above, the envelope refuses a member it doesn't know.
    for (const QByteArray json : {R"({"Code":"a","Code":"b"})", R"({"Other":1})", "{} {}", "{/**/}", "[]"})
        EXPECT_THROW(LobbyWire::Decode<LobbyReply>(QString(json.toBase64())), JsonError) << json.data();
}

} // namespace
} // namespace Dravelin
