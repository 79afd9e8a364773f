/*
 * Reads backend records from JSON, prints a chat message and checks time tokens. Absent or null
 * members leave a record's defaults standing, and the token tests build their times from the
 * current clock, so they hold on whatever day they run.
 */
#include "core/Time.h"
#include "protocol/records/EngineModels.h"
#include "protocol/records/LoginData.h"
#include "protocol/records/MessageChat.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

TEST(RecordsTest, AnAccountReadsAsTheBackendWritesIt) {
    const LoginData account = ParseRecord<LoginData>(R"({"id":7,"loginOk":true,"Email":null,"Unknown":[1],
        "SyncVersion":5000000000,"NewClientMinVersion":null,"equippedAppearance":{"avatarId":3}})")
                                  .value();
    EXPECT_EQ(account.ID, 7);
    EXPECT_TRUE(account.LoginOk);
    // The JSON has no clan, so this is the default.
    EXPECT_EQ(account.ClanId, -1);
    // Past the 32-bit range, so the member has to be 64 bits wide.
    EXPECT_EQ(account.SyncVersion, 5'000'000'000);
    EXPECT_EQ(account.EquippedAppearance, EquippedAppearance{.AvatarId = 3});

    const auto ban = ParseRecord<UserStateDB>(R"({"state":2,"BlockTill":"2030-03-05T09:07:03.1234567"})").value();
    EXPECT_EQ(ban.state, UserStateDB::State::Block);
    EXPECT_EQ(ban.BlockTill.date(), QDate(2030, 3, 5));
}

TEST(RecordsTest, AChatMessagePrintsWithoutItsParties) {
    // The payload looks like a QString placeholder. It must print as it is, not be replaced by a
    // later argument.
    const MessageChat message{
        1, "a", "s", "%2", QDateTime({2024, 3, 5}, {9, 7}), 3, MessageChat::MessageType(2), 4, "from", "receiver"};
    EXPECT_EQ(message.ToString(),
              "[Message: Id=1, _id=a,  session=s, payload=%2, date=09:07, state=3, type=MessagePerson, sessionID=4]");
}

TEST(RecordsTest, AnOlderTimeTokenIsGoodForAFewMinutes) {
    using namespace EngineModels;
    const QDateTime now = Time::UtcNow().toLocalTime();
    // One minute old still passes; ten minutes is too old.
    EXPECT_TRUE(CheckToken(GenerateToken(now.addSecs(-60))));
    EXPECT_FALSE(CheckToken(GenerateToken(now.addSecs(-600))));
    EXPECT_FALSE(CheckToken("?"));
    EXPECT_EQ(StringToDateTime("2024|3|5|9|7|3"), QDateTime({2024, 3, 5}, {9, 7, 3}));
    // In turn: five parts, seven parts, month 13, hour 25, and a letter for the seconds.
    for (const char* bad : {"2024|3|5|9|7", "2024|3|5|9|7|3|1", "2024|13|5|9|7|3", "2024|3|5|25|7|3", "2024|3|5|9|7|x"})
        EXPECT_FALSE(StringToDateTime(bad)) << bad;
}

} // namespace
} // namespace Dravelin
