#include "social/friends/SocialClient.h"
#include "api/ApiClient.h"
#include "core/Setting.h"
#include "localserver/social/SocialService.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin::Social {
namespace {

using Local::Fault;
using Local::SocialService;
using enum SocialAction;

class SocialContract : public SceneTest {
public:
    auto ReadPage(const QString& answer, SocialList list = SocialList::Friends,
                  std::optional<SocialCursor> after = {}) {
        backend->Answer(answer);
        return Await(client.PageAsync(7, true, list, after));
    }
    QString Ask(SocialAction action) {
        backend->Answer("1");
        Await(client.ActAsync(action, 57, 9001));
        return backend->LastRequest();
    }

    std::shared_ptr<ScriptedBackend> backend = std::make_shared<ScriptedBackend>();
    SocialClient client{{backend, "token"}};
};

TEST_F(SocialContract, EveryCallHasItsAddress) {
    const SocialCursor cursor{812, "2024-05-01T10:00:00.1234567+03:30"};
    Await(client.PageAsync(57, false, SocialList::Followers));
    EXPECT_EQ(backend->LastRequest(), "Social/FollowersOfUserMore?targetUserId=57&lastId=-1&pageSize=20");
    Await(client.PageAsync(7, true, SocialList::Requests, cursor));
    EXPECT_EQ(backend->LastRequest(), "Social/PendingRequestsMore?lastId=812&lastCreatedAt="
                                      "2024-05-01T10%3A00%3A00.1234567%2B03%3A30&pageSize=20");
    EXPECT_EQ(Ask(Unfollow), "POST Social/Unfollow?targetUserId=57");
    EXPECT_EQ(Ask(RemoveFriend), "POST Social/RemoveFriend?friendUserId=57");
    EXPECT_EQ(Ask(CancelRequest), "POST Social/RespondFriendRequest?requestId=9001&actionType=3");
    Await(client.SavePrivacyAsync({.Friends = true}));
    EXPECT_EQ(backend->LastRequest(),
              R"(POST Social/Privacy {"showFriendsList":true,"showFollowersList":false,"showFollowingList":false})");

    backend->requests.clear();
    EXPECT_EQ(Await(client.ActAsync(Follow, 0, 9)).Error().Kind, ApiErrorKind::InvalidRequest);
    EXPECT_EQ(Await(client.PageAsync(57, false, SocialList::Requests)).Error().Kind, ApiErrorKind::InvalidRequest);
    EXPECT_TRUE(backend->requests.isEmpty());
}

TEST_F(SocialContract, APageThatBreaksItIsRefusedWhole) {
    const QString end = R"("hasMore":false,"nextLastId":null,"nextLastCreatedAt":null})";
    const auto users = [](const QString& rows) { return R"({"items":[)" + rows + "],"; };
    const auto user = [](int id) { return QString(R"({"id":%1,"displayName":null,"avatar":"3"})").arg(id); };
    const auto request = [](int id, int from) {
        return QString(R"({"requestId":%1,"requesterId":%2,"requesterDisplayName":"x","requesterAvatar":null,)"
                       R"("sentAt":"2024-05-01T10:00:00Z"})")
            .arg(id)
            .arg(from);
    };
    QStringList many;
    for (int id = 1; id <= 21; ++id)
        many.append(user(id));

    EXPECT_TRUE(ReadPage(users({}) + end).Value().Items.isEmpty());
    EXPECT_EQ(ReadPage(users(user(5) + ',' + user(9)) + end).Value().Items.last().Id, 9);
    EXPECT_EQ(ReadPage(users(request(1, 5) + ',' + request(2, 5)) + end, SocialList::Requests).Value().Items.size(), 2);
    EXPECT_TRUE(ReadPage(QString(users(user(5)) + end).replace("hasMore", "HASMORE")).IsSuccess());

    for (const QString& broken :
         QStringList{users(user(0)) + end, users(user(5) + ',' + user(5)) + end, users(many.join(',')) + end,
                     users({}) + R"("hasMore":false,"nextLastId":0,"nextLastCreatedAt":null})",
                     users({}) + R"("hasMore":false})",
                     users({}) + R"("hasMore":true,"nextLastId":4,"nextLastCreatedAt":"2024-05-01T10:00:00Z"})",
                     users(user(5)) + R"("hasMore":true,"nextLastId":4,"nextLastCreatedAt":"0001-01-01T00:00:00"})",
                     users(user(5)) + R"("hasMore":true,"nextLastId":4,"nextLastCreatedAt":"2024-05-01 10:00:00"})",
                     users(user(5)) + R"("HasMore":true,)" + end, users(user(5)) + end + "1", ""})
        EXPECT_EQ(ReadPage(broken).Error().Kind, ApiErrorKind::Parse) << broken.toStdString();
    EXPECT_TRUE(ReadPage(users(request(1, 5) + ',' + request(1, 6)) + end, SocialList::Requests).IsFailure());
}

TEST_F(SocialContract, EveryPageLeadsFurtherToTheLastDecimal) {
    const SocialCursor previous{40, "2024-05-01T10:00:00.1234567Z"};
    const auto leadsOn = [&](int id, const QString& time) {
        return ReadPage(QString(R"({"items":[{"id":5,"displayName":"","avatar":""}],"hasMore":true,"nextLastId":%1,)"
                                R"("nextLastCreatedAt":"%2"})")
                            .arg(id)
                            .arg(time),
                        SocialList::Friends, previous)
            .IsSuccess();
    };
    EXPECT_TRUE(leadsOn(90, "2024-05-01T10:00:00.1234566Z"));
    EXPECT_TRUE(leadsOn(90, "2024-05-01T13:30:00.1234566+03:30"));
    EXPECT_TRUE(leadsOn(39, "2024-05-01T10:00:00.1234567"));
    EXPECT_FALSE(leadsOn(40, previous.CreatedAt));
    EXPECT_FALSE(leadsOn(39, "2024-05-01T10:00:00.1234568Z"));
    EXPECT_FALSE(leadsOn(39, "2024-05-01T10:00:00.9999999Z"));
}

TEST_F(SocialContract, AnAnswerAboutSomebodyElseIsNone) {
    backend->Answer(R"({"targetUserId":8,"friendCount":1,"followerCount":1,"followingCount":1})");
    EXPECT_EQ(Await(client.CountsAsync(8)).Value().Friends, 1);
    EXPECT_TRUE(Await(client.CountsAsync(7)).IsFailure());
    const QString relation = R"({"targetUserId":7,"isFollowing":true,"isFollowedBy":false,"isFriend":false,)"
                             R"("isBlocked":false,"isBlockedBy":false,"hasSentFriendRequest":false,)"
                             R"("hasReceivedFriendRequest":true,"friendRequestId":%1})";
    backend->Answer(relation.arg(12));
    EXPECT_EQ(Await(client.RelationshipAsync(7)).Value().RequestId, 12);
    backend->Answer(relation.arg("null"));
    EXPECT_TRUE(Await(client.RelationshipAsync(7)).IsFailure());
}

/// Two players at two clients of the local servers.
class SocialServers : public LocalServersTest {
public:
    struct Player {
        int id;
        SocialClient client;
    };
    Player SignIn(Local::Account& account) {
        const QString token = servers->Accounts().IssueToken(account);
        return {account.profile.ID, SocialClient({std::make_shared<ApiUserTransport>(api.get()), token})};
    }
    auto Act(const Player& who, SocialAction action, int target, qint64 request = 0) {
        return Await(who.client.ActAsync(action, target, request));
    }
    int CodeOf(const ApiResult<int>& result) {
        return result.IsSuccess() ? result.Value() : *result.Error().ServiceCode;
    }
    QList<int> ListOf(const Player& reader, int target, SocialList list) {
        QList<int> ids;
        std::optional<SocialCursor> next;
        do {
            const auto page = Await(reader.client.PageAsync(target, target == reader.id, list, next));
            if (page.IsFailure())
                return {*page.Error().ServiceCode};
            for (const SocialUser& user : page.Value().Items)
                ids.append(user.Id);
            next = page.Value().Next;
        } while (next);
        return ids;
    }

    std::shared_ptr<ApiClient> api = std::make_shared<ApiClient>(
        *Setting<ApiOptions>().FindEndpoint(EndpointId::Social), Setting<ApiOptions>(), [] { return ""; });
    Player arash = SignIn(servers->Accounts().Ready());
    Player sara = SignIn(servers->Accounts().Create("sara", "secret-word", "سارا"));
};

TEST_F(SocialServers, TwoPlayersBecomeFriendsAndPart) {
    EXPECT_EQ(CodeOf(Act(arash, SendFriendRequest, sara.id)), 1);
    EXPECT_EQ(CodeOf(Act(sara, SendFriendRequest, arash.id)), -4);
    const auto relation = Await(sara.client.RelationshipAsync(arash.id)).Value();
    EXPECT_TRUE(relation.ReceivedRequest && !relation.Friend);
    EXPECT_EQ(CodeOf(Act(arash, AcceptRequest, 0, *relation.RequestId)), -1);
    EXPECT_EQ(ListOf(sara, arash.id, SocialList::Friends), QList{-10});
    EXPECT_EQ(CodeOf(Act(sara, AcceptRequest, 0, *relation.RequestId)), 1);
    EXPECT_EQ(CodeOf(Act(sara, SendFriendRequest, arash.id)), -3);
    EXPECT_EQ(ListOf(sara, sara.id, SocialList::Friends), QList{arash.id});
    const QList<int> friends = ListOf(sara, arash.id, SocialList::Friends);
    EXPECT_EQ(friends.size(), Await(sara.client.CountsAsync(arash.id)).Value().Friends);
    EXPECT_GT(friends.size(), 2 * SocialClient::PageSize);

    Await(arash.client.SavePrivacyAsync({.Followers = true}));
    EXPECT_EQ(ListOf(sara, arash.id, SocialList::Friends), QList{-10});
    EXPECT_GT(ListOf(sara, arash.id, SocialList::Followers).size(), SocialClient::PageSize);
    EXPECT_EQ(CodeOf(Act(arash, RemoveFriend, sara.id)), 1);
    EXPECT_EQ(CodeOf(Act(arash, RemoveFriend, sara.id)), 0);
    EXPECT_TRUE(ListOf(sara, sara.id, SocialList::Friends).isEmpty());
}

TEST_F(SocialServers, TheSamplePlayersRefuseInEveryWay) {
    EXPECT_EQ(ListOf(arash, SocialService::ReservedPlayer, SocialList::Following), QList{-10});
    EXPECT_EQ(CodeOf(Act(arash, Follow, SocialService::SulkingPlayer)), -2);
    EXPECT_EQ(CodeOf(Act(arash, Follow, 5)), -1);
    servers->Get<SocialService>().isBusy = true;
    EXPECT_EQ(CodeOf(Act(arash, Follow, sara.id)), -98);
}

TEST_F(SocialServers, AChangeWhoseAnswerIsLostIsUncertain) {
    for (const Fault& fault : {Fault::Lost(), Fault::CutOff(), Fault::Rubbish()}) {
        Https().SetFault("Social/Follow", fault, 1);
        const auto result = Act(arash, Follow, sara.id);
        EXPECT_TRUE(result.IsFailure() && result.Error().OperationMayHaveCompleted);
    }
    EXPECT_EQ(Https().Requests("Social/Follow").size(), 3);
    EXPECT_EQ(ListOf(sara, sara.id, SocialList::Followers), QList{arash.id});
}

} // namespace
} // namespace Dravelin::Social
