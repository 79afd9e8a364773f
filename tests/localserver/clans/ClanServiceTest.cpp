#include "api/ApiClient.h"
#include "api/UserTransport.h"
#include "localserver/LocalServers.h"
#include "localserver/clans/ClanHall.h"
#include "localserver/results/ResultsService.h"
#include "tests/support/SceneTest.h"
#include "tests/support/guest/Guest.h"

namespace Dravelin::Local {
namespace {

class ClanServiceTest : public SceneTest {
public:
    ClanServiceTest() {
        Start();
        player = &servers->Accounts().Ready();
        token = servers->Accounts().IssueToken(*player);
    }

    /// The second time, as after a restart.
    void Start() {
        servers.reset();
        servers = std::make_unique<LocalServers>(Services::Options{dataFolder.filePath("servers")});
        const auto options = FromJson<ApiOptions>(servers->clientSettings["api"]);
        m_api =
            std::make_shared<ApiClient>(options.endpoints[int(EndpointId::Clan)], options, [] { return QString(); });
        player = &servers->Accounts().Ready();
    }

    /// The answer's JSON; of a refusal its status and code.
    Json Get(const QString& path, const QString& userToken) {
        return Read(Await(ApiUserTransport(m_api.get()).GetAsync(path, userToken, {})));
    }
    Json Get(const QString& path) { return Get(path, token); }
    Json Post(const QString& path, const Json& body, const QString& userToken) {
        return Read(Await(ApiUserTransport(m_api.get()).PostAsync(path, body, userToken, {})));
    }
    Json Post(const QString& path, const Json& body) { return Post(path, body, token); }
    /// One of the older calls.
    Json Change(const QString& method, const Json& body, const QString& userToken) {
        return Post("services/" + method + (method.contains('?') ? '&' : '?') + "TokenUser=" + userToken, body,
                    userToken);
    }
    Account& Stranger(const QString& name) {
        Account& account = servers->Accounts().Create(name, "secret", name);
        account.profile.Gem = 1000;
        return account;
    }

    std::unique_ptr<LocalServers> servers;
    Account* player = nullptr;
    QString token;

private:
    static Json Read(const ApiResult<QString>& result) {
        if (result.IsSuccess())
            return ParseJson(result.Value().toUtf8());
        const Json body = Json::parse(result.Error().RawBody.toStdString(), nullptr, false);
        return std::to_string(result.Error().HttpStatus) + ' ' + (body.is_object() ? body.value("Code", "") : "");
    }

    std::shared_ptr<ApiClient> m_api;
};

TEST_F(ClanServiceTest, TheReadyAccountsClanHasMoreThanAPageOfEveryList) {
    const struct {
        QString path;
        QString cursorName;
        std::string key;
    } lists[] = {
        {"clan-achievements/1/received?count=30", "lastId", "Id"},
        {"clan-achievements/1/events?count=30", "lastId", "Id"},
        {"clan-achievements/1/treasury/transactions?count=30", "lastId", "Id"},
        {"clan-achievements/1/quotas?count=30&availableOnly=true", "lastId", "Id"},
        {"clan-achievements/1/vip-assignments?count=30", "lastId", "Id"},
        {"clan-achievements/1/daily?count=30", "beforeDate", "BusinessDate"},
        {"clan-achievements/1/members?count=30&metric=1&days=0", "afterValue", "UserId"},
        {"services/GetClanMembers?clanId=1&TokenUser=" + token, "lastMemberId", "Id"},
        {"services/GetJoinRequests?clanId=1&TokenUser=" + token, "lastId", "Id"},
        {"services/GetClanMessages?clanId=1&TokenUser=" + token, "lastMessageId", "Id"},
        {"services/GetClanAchievements?clanId=1", "lastAchievementId", "id"},
    };
    for (const auto& list : lists) {
        SCOPED_TRACE(list.path.toStdString());
        const Json first = Get(list.path);
        ASSERT_TRUE(first.is_array() && first.size() >= 20) << first.dump();
        const Json last = first.back();
        const Json cursor = list.cursorName == "afterValue" ? last["SortValue"] : last[list.key];
        QString next = list.path + '&' + list.cursorName + '=' +
                       QString::fromStdString(cursor.is_string() ? cursor.get<std::string>() : cursor.dump());
        if (list.cursorName == "afterValue")
            next += "&afterUserId=" + QString::fromStdString(last["UserId"].dump());
        const Json second = Get(next);
        ASSERT_TRUE(second.is_array() && !second.empty()) << second.dump();
        for (const Json& row : second)
            EXPECT_TRUE(std::ranges::none_of(first, [&](const Json& seen) { return seen[list.key] == row[list.key]; }));
    }

    const Json members = Get("clans/1/members?sort=role&count=32");
    EXPECT_EQ(members["Items"][0]["userID"], player->profile.ID);
    EXPECT_EQ(members["CanTransferTreasury"], true);
    const QString next =
        "clans/1/members?sort=role&count=32&cursor=" + QString::fromStdString(members["NextCursor"].get<std::string>());
    EXPECT_EQ(Get(next)["HasMore"], false);
    EXPECT_EQ(Change("ChangeUserType?clanId=1&userId=900010&newUserType=2", {}, token), 1);
    EXPECT_EQ(Get(next), "409 MEMBER_LIST_CHANGED");
}

TEST_F(ClanServiceTest, AnOperationTakesEffectOnceEvenAfterARestart) {
    Account& friendly = Stranger("friend");
    const int friendId = friendly.profile.ID;
    const QString friendToken = servers->Accounts().IssueToken(friendly);
    EXPECT_EQ(Change("AddMemberToClan", {{"clanID", 1}}, friendToken), 1);
    const QString accept = QString("UpdateMemberStatus?clanId=1&userId=%1&newStatus=1").arg(friendId);
    EXPECT_EQ(Change(accept, {}, friendToken), -5);

    const int treasury = Get("clan-achievements/1/stats")["TreasuryDiamonds"];
    const auto order = [&](const char* id, int amount) {
        return Json{{"OperationId", id}, {"ClanId", 1}, {"TargetUserId", friendId}, {"Amount", amount}};
    };
    const QString path = "clan-achievements/treasury/transfers";
    const Json paid = order("6f9619ff-8b86-4d01-b42d-00cf4fc964ff", treasury - 10);
    const Json other = order("7f9619ff-8b86-4d01-b42d-00cf4fc964ff", 11);
    EXPECT_EQ(Post(path, paid), "409 RECIPIENT_NOT_A_CURRENT_MEMBER") << "still only asks to be one";
    EXPECT_EQ(Change(accept, {}, token), 1);
    EXPECT_EQ(Post(path, paid, friendToken), "403 CLAN_CREATOR_REQUIRED");
    const Json receipt = Post(path, paid);
    EXPECT_EQ(receipt["Amount"], 10 - treasury);
    EXPECT_EQ(Post(path, other), "409 INSUFFICIENT_TREASURY_BALANCE");

    Start();
    EXPECT_EQ(Get(QString("services/RemoveMemberFromClan?clanId=1&userId=%1&TokenUser=%2").arg(friendId).arg(token)),
              1);
    EXPECT_EQ(Post(path, paid), receipt) << "whatever has changed since";
    EXPECT_EQ(Get(path + "/6f9619ff-8b86-4d01-b42d-00cf4fc964ff"), receipt);
    EXPECT_EQ(Get(path + "/6f9619ff-8b86-4d01-b42d-00cf4fc964ff", friendToken), "404 OPERATION_NOT_FOUND");
    EXPECT_EQ(Get(path + "/7f9619ff-8b86-4d01-b42d-00cf4fc964ff"), "404 OPERATION_NOT_FOUND");
    EXPECT_EQ(Post(path, order("6f9619ff-8b86-4d01-b42d-00cf4fc964ff", 5)), "409 OPERATION_ID_CONFLICT");
    EXPECT_EQ(Post(path, paid, friendToken), "409 OPERATION_ID_CONFLICT");
    EXPECT_EQ(servers->Accounts().ById(friendId)->profile.Gem, 1000 + treasury - 10);
    EXPECT_EQ(Get("clan-achievements/1/stats")["TreasuryDiamonds"], 10);
}

TEST_F(ClanServiceTest, AQuotaGoesToAnOrdinaryMemberOnce) {
    const Json quota = Get("clan-achievements/1/quotas?count=30&availableOnly=true")[0]["Id"];
    const int member = 900'044;
    const auto order = [&](const char* id, int userId) {
        return Json{{"OperationId", id}, {"ClanId", 1}, {"UserId", userId}, {"QuotaId", quota}};
    };
    const QString path = "clan-achievements/vip-assignments";
    EXPECT_EQ(Get(QString("clan-achievements/1/vip-eligibility/%1").arg(member))["Eligible"], true);
    const Json receipt = Post(path, order("6f9619ff-8b86-4d01-b42d-00cf4fc964ff", member));
    EXPECT_EQ(receipt["QuotaUnitId"], quota);
    EXPECT_EQ(Post(path, order("6f9619ff-8b86-4d01-b42d-00cf4fc964ff", member)), receipt);
    EXPECT_EQ(Post(path, order("7f9619ff-8b86-4d01-b42d-00cf4fc964ff", member)), "409 ORDINARY_ACCOUNT_REQUIRED");
    EXPECT_EQ(Post(path, order("7f9619ff-8b86-4d01-b42d-00cf4fc964ff", 900'043)), "409 QUOTA_UNAVAILABLE");

    const QString leave = QString("services/RemoveMemberFromClan?clanId=1&userId=%1&TokenUser=%2");
    EXPECT_EQ(Get(leave.arg(member).arg(token)), 1);
    const Json returned = Get("clan-achievements/1/quotas?count=30&availableOnly=true")[0];
    EXPECT_EQ(returned["Id"], quota);
    EXPECT_EQ(returned["ReturnCount"], 1);
    EXPECT_EQ(Get("clan-achievements/1/vip-assignments?count=30")[0]["State"], 2);
    EXPECT_EQ(Get("clan-achievements/1/events?count=30")[0]["EventType"], "QuotaReturned");
}

TEST_F(ClanServiceTest, AnAchievementIsPaidIntoTheTreasuryOnce) {
    const Json catalogue = Get("clan-achievements/1/catalog");
    const auto ready = std::ranges::find_if(catalogue, [](const Json& row) { return row["CanClaim"] == true; });
    ASSERT_NE(ready, catalogue.end());
    const int before = Get("clan-achievements/1/stats")["TreasuryDiamonds"];
    const Json order{{"AchievementId", (*ready)["Id"]}};
    const Json receipt = Post("clan-achievements/1/claim", order);
    EXPECT_EQ(receipt["OwnerId"], 1);
    EXPECT_EQ(Post("clan-achievements/1/claim", order), receipt);
    EXPECT_EQ(Get("clan-achievements/1/stats")["TreasuryDiamonds"],
              before + (*ready)["Rewards"][0]["Amount"].get<int>());
    EXPECT_EQ(Post("clan-achievements/1/claim", {{"AchievementId", 12}}), "409 ACHIEVEMENT_THRESHOLD_NOT_REACHED");
}

TEST_F(ClanServiceTest, AGameOfAMemberCountsForTheClan) {
    const int games = Get("clan-achievements/1/stats")["GameCount"];
    GameReport report;
    report.players = {{.UserId = player->profile.ID}, {.UserId = 5}};
    report.board.Game.EndedUtc = Time::UtcNow();
    report.board.Game.StartedUtc = Time::UtcNow().addSecs(-2400);
    emit servers->Get<ResultsService>().reported(report);
    const Json day = Get("clan-achievements/1/daily")[0];
    EXPECT_EQ(day["GameCount"], 1);
    EXPECT_EQ(day["GameSeconds"], 2400);
    EXPECT_EQ(Get("clan-achievements/1/stats")["GameCount"], games + 1);
}

TEST_F(ClanServiceTest, AClanCostsItsPriceAndIsJoinedByItsRules) {
    Account& founder = Stranger("founder");
    const QString founderToken = servers->Accounts().IssueToken(founder);
    Json clan{{"name", "چراغ‌های خاموش"}, {"avatar", "2"}, {"bg", "2"}, {"activeJoinRequest", 1}};
    EXPECT_EQ(Change("AddClan", {{"name", "شب"}}, founderToken), -4);
    EXPECT_EQ(Change("AddClan", {{"name", "سیمرغ"}}, founderToken), -1);
    EXPECT_EQ(Change("AddClan", clan, token), -5) << "has a clan";
    EXPECT_EQ(Change("AddClan", clan, founderToken), 1);
    EXPECT_EQ(founder.profile.Gem, 1000 - 500 - 100);
    clan["id"] = founder.profile.ClanId;
    clan["avatar"] = "3";
    EXPECT_EQ(Change("EditClan", clan, founderToken), 1);
    EXPECT_EQ(founder.profile.Gem, 300);

    const Json join{{"clanID", founder.profile.ClanId}};
    const QString guestToken = servers->Accounts().IssueToken(Stranger("guest"));
    EXPECT_EQ(Change("AddMemberToClan", join, guestToken), -10) << "closed";
    clan["activeJoinRequest"] = 2;
    clan["joinFilters"] = R"({"GameCount":5,"PlayTime":-1,"NazerTime":-1})";
    EXPECT_EQ(Change("EditClan", clan, founderToken), 1);
    EXPECT_EQ(Change("AddMemberToClan", join, guestToken), -2) << "has played nothing";
    clan["activeJoinRequest"] = 0;
    EXPECT_EQ(Change("EditClan", clan, founderToken), 1);
    EXPECT_EQ(Change("AddMemberToClan", join, guestToken), 1);
    EXPECT_EQ(Change("AddMemberToClan", join, guestToken), -3);
    LoginData& guest = servers->Accounts().ByUsername("guest")->profile;
    const int guestId = guest.ID;
    guest.DisplayName = "A new name";
    const Json own = Get(QString("services/GetUserClans2?ids=%1").arg(guestId), guestToken);
    EXPECT_EQ(own[0]["ClansMembers"][0]["userID"], guestId);
    EXPECT_EQ(own[0]["ClansMembers"][0]["DisplayName"], "A new name");
    EXPECT_EQ(own[0]["memberCount"], 2);

    const QString found = QString("services/GetClanById?clanId=%1").arg(founder.profile.ClanId);
    EXPECT_EQ(Get(found)["state"], 0);
    Advance(60);
    EXPECT_EQ(Get(found)["state"], 1) << "its name has been approved";
}

TEST_F(ClanServiceTest, TheBoardIsToldToMembersAtOnceAndToNobodyElse) {
    const QString strangerToken = servers->Accounts().IssueToken(Stranger("stranger"));
    const int port = servers->Get<ClanHall>().ChatServer().Port();
    Guest member(*this, port), stranger(*this, port);
    for (const auto& [guest, name, userToken] :
         {std::tuple(&member, player->profile.Username, token), {&stranger, QString("stranger"), strangerToken}}) {
        guest->Say("ath^" + name + '^' + userToken + '^');
        guest->Hear("are^1^0");
        guest->Say("sub^1");
        guest->Hear("dok^");
    }
    EXPECT_EQ(Change("AddMessage", {{"ClanID", 1}, {"Message", "no"}}, strangerToken), -5);
    const Json id = Change("AddMessage", {{"ClanID", 1}, {"Message", "a^b"}}, token);
    EXPECT_TRUE(member.Hear("msg^1^").last().endsWith("Z^a^b"));
    EXPECT_EQ(
        Get("services/DeleteMessage?clanId=1&messageId=" + QString::fromStdString(id.dump()) + "&TokenUser=" + token),
        1);
    member.Hear("del^1^" + QString::fromStdString(id.dump()));
    stranger.Say("sub^1");
    EXPECT_EQ(stranger.Hear("dok^").size(), 1) << "nothing before it";
}

} // namespace
} // namespace Dravelin::Local
