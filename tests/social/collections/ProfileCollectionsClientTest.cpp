#include "social/profile/collections/ProfileCollectionsClient.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::ProfileCollections {
namespace {

using enum ProfileCollectionKind;

class ProfileCollectionsClientTest : public CoreTest {
public:
    ApiResult<ProfileCollectionPage> Read(ProfileCollectionKind kind, const QString& answer, int filter = 0,
                                          std::optional<qint64> last = {}) {
        service->Answer(answer);
        return Await(client.ReadAsync(kind, 7, filter, last));
    }
    void ExpectRefused(ProfileCollectionKind kind, const QStringList& answers) {
        for (const QString& answer : answers)
            EXPECT_EQ(Read(kind, answer, 0, 50).ToString(), "Parse: Invalid profile collection response.")
                << answer.left(200).toStdString();
    }

    std::shared_ptr<ScriptedBackend> service = std::make_shared<ScriptedBackend>();
    ProfileCollectionsClient client{{service, "token"}};
};

TEST_F(ProfileCollectionsClientTest, ReadsTheItemsOfTheGroupThatWasAskedFor) {
    const auto row = [](int id, int item, int group = 0) {
        return QString(
                   R"({"id":%1,"groupId":%3,"itemId":%2,"isActive":true,"updatedAt":"2026-01-02T03:04:05.1234567"})")
            .arg(id)
            .arg(item)
            .arg(group);
    };
    const auto page = [](const QStringList& rows, const QString& more) {
        return R"({"targetUserId":7,"items":[)" + rows.join(',') + "]," + more + '}';
    };
    const QString last = R"("hasMore":false,"nextLastId":8)";
    const ApiResult<ProfileCollectionPage> items = Read(Ownership, page({row(49, -200), row(8, 3)}, last), 0, 50);
    EXPECT_EQ(items.Value().Items[0].Date, "2026-01-02T03:04:05.1234567");
    EXPECT_EQ(items.Value().Next, 8);
    EXPECT_EQ(service->LastRequest(), "user-customizations/users/7/items?groupId=0&pageSize=20&lastId=50");
    EXPECT_TRUE(Read(Ownership, page({}, R"("hasMore":false)")).IsSuccess());

    QStringList full;
    for (int id = 20; id > 0; --id)
        full.append(row(id, id));
    ExpectRefused(Ownership,
                  {page({row(50, 1), row(8, 3)}, last), page({row(9, 3), row(8, 3)}, last), page({row(8, 3, 1)}, last),
                   page({row(8, 3)}, R"("hasMore":false)"), page({row(8, 3)}, R"("hasMore":true,"nextLastId":8)"),
                   page(full, R"("hasMore":false,"nextLastId":1)"), page({row(8, 3)}, last + R"(,"HASMORE":0)"),
                   page({row(8, 3)}, last).replace(":7", ":6")});
    EXPECT_EQ(Read(Ownership, {}, 8).Error().Kind, ApiErrorKind::InvalidRequest);
}

TEST_F(ProfileCollectionsClientTest, ReadsTheAchievementsOfOneSeries) {
    const auto page = [](const QString& rewards, const QString& series = "Playing") {
        return QString(R"([{"id":9,"AchievementId":4,"Series":"%2","Code":"a","Title":"t","ImageCode":1,"Stage":1,)"
                       R"("ClaimedAtUtc":"2026-01-02T03:04:05Z","Rewards":[%1]}])")
            .arg(rewards, series);
    };
    const auto reward = [](int type, qint64 amount) {
        return QString(R"({"RewardType":%1,"Amount":%2})").arg(type).arg(amount);
    };
    const ApiResult<ProfileCollectionPage> received = Read(Achievements, page(reward(0, 5) + ',' + reward(1, 70)));
    EXPECT_EQ(received.Value().Items[0].Diamonds, 70);
    EXPECT_FALSE(received.Value().HasMore);
    EXPECT_EQ(service->LastRequest(), "achievements/users/7/received?series=Playing&count=20&lastId=-1");
    ExpectRefused(Achievements, {page({}, "Wins"), page(reward(3, 1)), page(reward(1, 1) + ',' + reward(1, 1)),
                                 page(reward(1, 2147483648)), page({}).replace("05Z", "05")});
}

TEST_F(ProfileCollectionsClientTest, ReadsTheCardsThatWereGranted) {
    const auto page = [](const QString& title, const QString& more = R"("hasMore":false)") {
        return QString(R"({"success":true,"data":{"items":[{"awardId":9,"recipientUserId":7,"grantState":"Granted",)"
                       R"("cardId":4,"rank":1,"diamonds":5,"grantedAtUtc":"2026-01-02T03:04:05Z"%1}],%2}})")
            .arg(title, more);
    };
    EXPECT_EQ(Read(CompetitionAwards, page({})).Value().Items[0].Title, "کارت رقابت عمومی");
    EXPECT_EQ(Read(CompetitionAwards, page(R"(,"title":" ","cardName":"n")")).Value().Items[0].Title, "n");
    ExpectRefused(CompetitionAwards,
                  {page({}).replace("Granted", "Pending"), page({}).replace(":7", ":6"),
                   page({}, R"("hasMore":false,"nextLastId":9)"), page({}, R"("hasMore":true,"nextLastId":9)")});
}

} // namespace
} // namespace Dravelin::ProfileCollections
