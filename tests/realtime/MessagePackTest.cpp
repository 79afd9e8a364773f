#include "realtime/protocol/Contracts.h"
#include "realtime/protocol/RealtimeEnvelope.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Realtime {
namespace {

TEST(MessagePack, AnEnvelopeHasTheBytesThatTheServiceExpects) {
    const QString id(32, 'a');
    constexpr qint64 now = 1'800'000'000'000;
    const QByteArray ping = SerializeEnvelope(CreateEnvelope(RealtimeMessageType::Ping, id, now, PingMessage{now}));
    const QByteArray time = "cf000001a3185c5000";
    EXPECT_EQ(ping.toHex(), "95015ad920" + id.toLatin1().toHex() + time + "c40a91" + time);
    EXPECT_EQ(DeserializeEnvelope(ping).RequestId, id);
}

TEST(MessagePack, OtherVersionsOfARecordAreRead) {
    const auto read = [](const char* hex) { return DeserializeEnvelope(QByteArray::fromHex(hex)); };
    const RealtimeEnvelope shorter = read("930164c0");
    EXPECT_EQ(shorter.Type, RealtimeMessageType::Error);
    EXPECT_EQ(shorter.TimestampUnixMs, 0);
    EXPECT_EQ(read("970164a000c400c0c0").RequestId, "") << "an empty text is not an absent one";
    EXPECT_EQ(DeserializePayload<ConversationSummary>(QByteArray::fromHex("9101")).UnreadCount, std::nullopt);
    EXPECT_TRUE(DeserializePayload<ConversationListResult>(QByteArray::fromHex("91c0")).Conversations.isEmpty());
    // Behind the known fields stand a map by text, one by number, and a time.
    EXPECT_EQ(read("980164a16100c400"
                   "81a16b01"
                   "82010203de0000"
                   "d6ff00000001")
                  .RequestId,
              "a");
}

TEST(MessagePack, WhatIsBrokenIsRefusedBeforeItTakesMemory) {
    const std::pair<const char*, QByteArray> cases[] = {
        {"nothing", ""},
        {"a text for a number", QByteArray::fromHex("91a161")},
        {"a number that does not fit", QByteArray::fromHex("92ce0001117001")},
        {"a negative version", QByteArray::fromHex("91ff")},
        {"an array that goes on for ever", QByteArray::fromHex("ddffffffff")},
        {"a text longer than the message", QByteArray::fromHex("9301005bffffffff")},
        {"something behind the end", QByteArray::fromHex("9101") + "x"},
        {"a map for a number", QByteArray::fromHex("9180")},
        {"half a map", QByteArray::fromHex("960164a000c4008101")},
        {"a tower of maps", QByteArray(1'000'000, char(0x81))},
        {"a tower of arrays", QByteArray(1'000'000, char(0x91))},
        {"too many values", QByteArray::fromHex("dd00300000") + QByteArray(0x300000, char(1))},
    };
    for (const auto& [name, bytes] : cases)
        EXPECT_THROW(DeserializeEnvelope(bytes), DecodeError) << name;
}

} // namespace
} // namespace Dravelin::Realtime
