#include "results/achievements/AchievementClient.h"
#include "media/achievements/AchievementArtworkMap.h"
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

/// Answers every call alike, and counts them.
struct ScriptedService : IUserTransport {
    ApiResult<QString> answer;
    QStringList calls;
    std::function<void()> beforeAnswer = [] {};

    Task<ApiResult<QString>> GetAsync(QString path, QString, CancellationToken) override {
        calls.append(path);
        beforeAnswer();
        co_return answer;
    }
    Task<ApiResult<QString>> PostAsync(QString path, Json body, QString, CancellationToken) override {
        calls.append(path + TextOf(body));
        beforeAnswer();
        co_return answer;
    }
};

class AchievementClientTest : public CoreTest {
public:
    std::shared_ptr<ScriptedService> service = std::make_shared<ScriptedService>();
    AchievementClient client{service};

    auto Mine(const Json& answer) {
        service->answer = ApiResult<QString>::Ok(TextOf(answer));
        return Await(client.MineAsync("token", {}));
    }
    auto Claim(const ApiResult<QString>& answer) {
        service->answer = answer;
        return Await(client.ClaimAsync("token", 3, 7, {}));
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
    const auto receipt = Claim(ApiResult<QString>::Ok(TextOf(Receipt)));
    EXPECT_EQ(service->calls, QStringList(R"(achievements/claim{"AchievementId":7})"));
    EXPECT_EQ(receipt.Value().Diamonds(), 50);
    for (const Json& change : {Json{{"OwnerId", 4}}, Json{{"AchievementId", 8}}, Json{{"Scope", 1}}}) {
        const auto refused = Claim(ApiResult<QString>::Ok(TextOf(With(Receipt, change))));
        EXPECT_EQ(refused.Error().Kind, ApiErrorKind::Parse);
        EXPECT_TRUE(refused.Error().OperationMayHaveCompleted);
    }

    service->calls.clear();
    EXPECT_EQ(Await(client.ClaimAsync("token", 3, 0, {})).Error().Message, "Invalid achievement identity.");
    EXPECT_EQ(Await(client.ClaimAsync(" ", 3, 7, {})).Error().Kind, ApiErrorKind::Auth);
    EXPECT_EQ(service->calls, QStringList());
}

TEST_F(AchievementClientTest, TellsWhetherAFailedClaimMayHaveBeenCounted) {
    const std::pair<int, bool> statuses[] = {{0, true},   {200, true},  {400, false}, {403, false},
                                             {408, true}, {409, false}, {429, true},  {503, true}};
    for (const auto& [status, mayBeCounted] : statuses) {
        const auto kind = status < 400 ? ApiErrorKind::Network : ApiErrorKind::Http;
        const ApiError failure(kind, "down", status, {}, R"({"Code":"DIAMOND_BALANCE_LIMIT"})");
        const auto claim = Claim(failure);
        EXPECT_EQ(claim.Error().Message, "Achievement request failed.");
        EXPECT_EQ(claim.Error().OperationMayHaveCompleted, mayBeCounted) << status;
        EXPECT_EQ(AchievementJson::ErrorCode(claim.Error()), "DIAMOND_BALANCE_LIMIT");
        EXPECT_FALSE(Await(client.MineAsync("token", {})).Error().OperationMayHaveCompleted);
    }
    EXPECT_EQ(AchievementJson::ErrorCode({ApiErrorKind::Http}), "");

    CancellationSource account;
    service->beforeAnswer = [&] { account.Cancel(); };
    for (const bool isSent : {true, false}) {
        const auto cancelled = Await(client.ClaimAsync("token", 3, 7, account.Token()));
        EXPECT_EQ(cancelled.Error().Kind, ApiErrorKind::Cancelled);
        EXPECT_EQ(cancelled.Error().OperationMayHaveCompleted, isSent);
    }
}

TEST(AchievementArtwork, IsFoundByTheExactCode) {
    const AchievementArtworkMap& map = AchievementArtworkMap::Own();
    ASSERT_TRUE(map.Find("VIP_6"));
    EXPECT_EQ(map.Find("VIP_6")->Key, "achievement-icon/23");
    EXPECT_EQ(map.Find("vip_6"), nullptr);
}

} // namespace
} // namespace Dravelin::Achievements
