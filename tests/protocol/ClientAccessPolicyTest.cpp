/*
 * Checks the parsers behind the client's version handling. One turns a dotted version into a whole
 * number, one picks a known refusal out of an HTTP answer, and one reads a sync version header.
 * Malformed versions throw, while an answer that is no refusal gives an empty result.
 */
#include "protocol/ClientAccessPolicy.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

using namespace ClientAccessPolicy;

TEST(ClientAccessPolicyTest, AVersionBecomesHundredths) {
    EXPECT_EQ(BuildVersion("1.15"), 115);
    // A single decimal counts as tenths: 1.5 is 1 * 100 + 50, so it ranks above 1.15.
    EXPECT_EQ(BuildVersion("1.5"), 150);
    EXPECT_EQ(BuildVersion("12.05"), 1205);
    // The last one would be 9,999,999,900, past the range of a 32-bit int.
    for (const char* bad : {"", " ", "1", "1.", "1.234", "1,5", "-1.5", "1.2.3", "1.5\n", "۱.۵", "0.0", "99999999.0"})
        EXPECT_THROW(BuildVersion(bad), std::invalid_argument) << bad;
}

TEST(ClientAccessPolicyTest, OnlyAWellFormedRefusalIsARejection) {
    const QString refusal = R"({"profileContractVersion":2,"code":"ClientVersionTooOld"})";
    EXPECT_EQ(HttpRejection(400, refusal), "ClientVersionTooOld");
    EXPECT_EQ(HttpRejection(403, refusal), "ClientVersionTooOld");
    EXPECT_FALSE(HttpRejection(401, refusal));
    // The spaces would be legal JSON, so that body fails by its length.
    const QStringList others = {"",
                                "[]",
                                refusal + "x",
                                refusal + QString(4096, ' '),
                                R"({"profileContractVersion":1,"code":"ClientVersionTooOld"})",
                                R"({"profileContractVersion":2.0,"code":"ClientVersionTooOld"})",
                                R"({"profileContractVersion":2,"code":"Other"})",
                                R"({"profileContractVersion":2,"code":"Other","code":"ClientVersionTooOld"})"};
    for (const QString& body : others)
        EXPECT_FALSE(HttpRejection(403, body)) << body.left(90).toStdString();
}

TEST(ClientAccessPolicyTest, TheSyncVersionIsPlainDigits) {
    EXPECT_EQ(ParseSyncVersionHeader(std::nullopt), std::nullopt);
    EXPECT_EQ(ParseSyncVersionHeader("9223372036854775807"), std::numeric_limits<qint64>::max());
    // The last one is the largest qint64 plus one.
    for (const char* bad : {"", " 1", "+1", "-1", "1,000", "9223372036854775808"})
        EXPECT_THROW(ParseSyncVersionHeader(bad), std::invalid_argument) << bad;
}

} // namespace
} // namespace Dravelin
