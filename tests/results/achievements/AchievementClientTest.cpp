#include "results/achievements/AchievementClient.h"
#include "media/achievements/AchievementArtworkMap.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Achievements {
namespace {

const Json Unclaimed{{"Id", 7},
                     {"Code", "WINS_1"},
                     {"Series", "Wins"},
                     {"Stage", 1},
                     {"Title", "نخستین برد"},
                     {"ImageCode", 12},
                     {"RequiredValue", 1},
                     {"Progress", 4},
                     {"CanClaim", true},
                     {"Rewards", {{{"RewardType", 1}, {"Amount", 2147483647}}, {{"RewardType", 0}, {"Amount", 2}}}},
                     {"Scope", 0}};
const Json Receipt{{"Id", 90},
                   {"OwnerId", 3},
                   {"AchievementId", 7},
                   {"ProgressAtClaim", 4},
                   {"ClaimedAtUtc", "2026-01-02T03:04:05.25Z"},
                   {"Rewards", {{{"RewardType", 1}, {"Amount", 50}, {"Title", nullptr}}}},
                   {"Scope", 0}};

Json With(Json object, const Json& changes) {
    object.update(changes);
    return object;
}

QString TextOf(const Json& json) {
    return QString::fromUtf8(WriteJson(json));
}

class AchievementClientTest : public CoreTest {
public:
    std::shared_ptr<ScriptedBackend> service = std::make_shared<ScriptedBackend>();
    AchievementClient client{{service, "token"}};

    auto Mine(const Json& answer) {
        service->Answer(TextOf(answer));
        return Await(client.MineAsync({}));
    }
    auto Claim(const Json& answer) {
        service->Answer(TextOf(answer));
        return Await(client.ClaimAsync(3, 7, {}));
    }
};

TEST_F(AchievementClientTest, ReadsTheListInTheServersOrder) {
    const Json claimed{{"id", 2},
                       {"Code", "wins_1"},
                       {"CanClaim", false},
                       {"ClaimId", 5},
                       {"Series", "Vip"},
                       {"ClaimedAtUtc", "2026-01-02T03:04:05Z"},
                       {"Rewards", Json::array()}};
    Json second = With(Unclaimed, claimed);
    second.erase("Id");
    const auto list = Mine({Unclaimed, second}).Value();
    ASSERT_EQ(list.size(), 2);
    EXPECT_EQ(list[0].Diamonds(), 2147483647);
    EXPECT_FALSE(list[0].Claimed());
    EXPECT_TRUE(list[1].Claimed());
    EXPECT_EQ(list[1].Id, 2);
    EXPECT_EQ(list[1].Series, AchievementSeries::Vip);
    EXPECT_EQ(list[1].Diamonds(), 0);
}

TEST_F(AchievementClientTest, RefusesAListThatBreaksItsContract) {
    const auto reward = [](int type, qint64 amount) { return Json{{"RewardType", type}, {"Amount", amount}}; };
    const Json brokenItems[] = {
        {{"id", 8}},
        {{"Id", 0}},
        {{"Code", ""}},
        {{"Series", "wins"}},
        {{"Progress", 0}},
        {{"Progress", 1.5}},
        {{"ClaimId", 5}},
        {{"CanClaim", false}, {"ClaimId", 5}},
        {{"CanClaim", false}, {"ClaimId", 5}, {"ClaimedAtUtc", "2026-01-02T03:04:05+03:30"}},
        {{"ClaimId", 5}, {"ClaimedAtUtc", "2026-01-02T03:04:05Z"}},
        {{"Rewards", nullptr}},
        {{"Rewards", {reward(3, 1)}}},
        {{"Rewards", {reward(1, 1), reward(1, 1)}}},
        {{"Rewards", {reward(1, 2147483648)}}},
        {{"Scope", 1}},
    };
    for (const Json& changes : brokenItems)
        EXPECT_EQ(Mine({With(Unclaimed, changes)}).Error().Message, "Invalid achievement response.") << changes;

    Json tooMany = Json::array();
    for (int id = 1; id <= 513; ++id)
        tooMany.push_back(With(Unclaimed, {{"Id", id}, {"Code", std::to_string(id)}}));
    const Json sameCode = With(Unclaimed, {{"Id", 8}});
    const Json sameId = With(Unclaimed, {{"Code", "WINS_2"}});
    for (const Json& list : {tooMany, Json{Unclaimed, sameCode}, Json{Unclaimed, sameId}, Unclaimed})
        EXPECT_EQ(Mine(list).Error().Kind, ApiErrorKind::Parse);
    tooMany.erase(0);
    EXPECT_TRUE(Mine(tooMany).IsSuccess());
}

TEST_F(AchievementClientTest, SendsOneClaimAndTakesOnlyItsReceipt) {
    const auto receipt = Claim(Receipt);
    EXPECT_EQ(service->requests, QStringList(R"(POST achievements/claim {"AchievementId":7})"));
    EXPECT_EQ(receipt.Value().Diamonds(), 50);
    for (const Json& change : {Json{{"OwnerId", 4}}, Json{{"AchievementId", 8}}, Json{{"Scope", 1}}}) {
        const auto refused = Claim(With(Receipt, change));
        EXPECT_EQ(refused.Error().Kind, ApiErrorKind::Parse);
        EXPECT_TRUE(refused.Error().OperationMayHaveCompleted);
    }

    service->requests.clear();
    EXPECT_EQ(Await(client.ClaimAsync(3, 0, {})).Error().Message, "Invalid achievement identity.");
    EXPECT_TRUE(service->requests.isEmpty());
}

TEST_F(AchievementClientTest, FindsTheCodeOfARefusal) {
    service->answer = ApiError(ApiErrorKind::Http, "x", 409, {}, R"({"Code":"DIAMOND_BALANCE_LIMIT"})");
    EXPECT_EQ(AchievementJson::ErrorCode(Await(client.ClaimAsync(3, 7, {})).Error()), "DIAMOND_BALANCE_LIMIT");
    EXPECT_EQ(AchievementJson::ErrorCode({ApiErrorKind::Http}), "");
}

TEST(AchievementArtwork, IsFoundByTheExactCode) {
    const AchievementArtworkMap& map = AchievementArtworkMap::Own();
    ASSERT_TRUE(map.Find("VIP_6"));
    EXPECT_EQ(map.Find("VIP_6")->Key, "achievement-icon/23");
    EXPECT_EQ(map.Find("vip_6"), nullptr);
}

} // namespace
} // namespace Dravelin::Achievements
