#include "api/ApiTokenProvider.h"

#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

const QDateTime Sample({2024, 3, 9}, {14, 5, 7}, Qt::UTC);

TEST(TimeToken, ReadsOnlyAWholeAndPossibleTime) {
    for (const char* text : {"2024|3|9|14|5|7", " \"2024|03| +9 |14|5|7\"\n"})
        EXPECT_EQ(ApiTokenProvider::ParseServerTime(text), Sample) << text;
    for (const char* text : {"", "2024|3|9|14|5", "2024|3|9|14|5|7|0", "2024|3||14|5|7", "2024|13|9|14|5|7",
                             "2024|4|31|14|5|7", "2024|3|9|24|5|7", "2000000000|3|9|14|5|7"})
        EXPECT_FALSE(ApiTokenProvider::ParseServerTime(text)) << text;
}

TEST(TimeToken, JoinsTheFieldsAsConfigured) {
    EXPECT_EQ(ApiTokenProvider::GenerateToken(Sample), "MjAyNHwzfDl8MTR8NXw3");
    const TimeTokenFormat other{{"second", "day", "year", "hour", "month", "minute"}, "-"};
    EXPECT_EQ(QByteArray::fromBase64(ApiTokenProvider::GenerateToken(Sample, other).toLatin1()), "7-9-2024-14-3-5");
}

class ApiTokenProviderTest : public SceneTest {
public:
    Task<ApiResult<QString>> Fetch(CancellationToken) {
        ++fetches;
        co_await Delay(20);
        co_return ApiResult<QString>::Ok(serverText);
    }

    QString serverText = "2024|3|9|14|5|7";
    int fetches = 0;
    ApiTokenProvider provider{{}, std::bind_front(&ApiTokenProviderTest::Fetch, this)};
};

TEST_F(ApiTokenProviderTest, FollowsTheBackendsClockFromTheMiddleOfOneSharedReading) {
    auto other = provider.GetTokenAsync();
    auto asked = provider.GetTokenAsync();
    // In one step: the wall clock also counts the time that the test itself takes.
    Advance(20.01, 20.01);
    const QString token = Await(std::move(asked)).Value();
    EXPECT_TRUE(Await(std::move(other)).IsSuccess());

    const auto time = ApiTokenProvider::ParseServerTime(QByteArray::fromBase64(token.toLatin1()));
    EXPECT_NEAR(double(Sample.secsTo(time.value())), 10, 4);
    Advance(1, 1);
    EXPECT_NE(Await(provider.GetTokenAsync()).Value(), token);
    EXPECT_EQ(fetches, 1);
}

TEST_F(ApiTokenProviderTest, ReadsAgainWhenTheDevicesClockHasBeenSet) {
    Await(provider.GetTokenAsync());
    for (const double seconds : {600, -3600}) {
        Time::Skip(seconds);
        const QString token = Await(provider.GetTokenAsync()).Value();
        const auto time = ApiTokenProvider::ParseServerTime(QByteArray::fromBase64(token.toLatin1()));
        EXPECT_NEAR(double(Sample.secsTo(time.value())), 10, 4) << seconds;
    }
    EXPECT_EQ(fetches, 3);
}

TEST_F(ApiTokenProviderTest, ReadsAgainWhenStaleOrUnreadable) {
    Await(provider.GetTokenAsync());
    Advance(590, 10);
    Await(provider.GetTokenAsync());
    EXPECT_EQ(fetches, 1);

    Advance(11, 11);
    serverText = "noon";
    const ApiError error = Await(provider.GetTokenAsync()).Error();
    EXPECT_EQ(error.Kind, ApiErrorKind::Parse);
    EXPECT_EQ(error.RawBody, "noon");
    EXPECT_FALSE(provider.HasValidOffset());
}

} // namespace
} // namespace Dravelin
