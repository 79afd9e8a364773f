#include "localserver/clans/ClanHall.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "tests/services/legacy/ServiceTest.h"

namespace Dravelin {
namespace {

struct CallCatalogueTest : ServiceTest {
    struct Call {
        /// The request, with "T" for the user's token.
        QString request;
        Action start;
        /// What the caller hears from the local backend, and when no answer comes.
        QString answer;
        QString failure;

        QString Method() const { return request.section(' ', 1).section('?', 0, 0); }
    };

    CallCatalogueTest() { SignIn(); }

    QString Run(const Action& start) {
        heard.clear();
        ClearNotice();
        start();
        Settle();
        return heard.join(',');
    }

    /// In an order in which the local backend accepts them.
    QList<Call> Calls() {
        MorvaneService& s = *service;
        const auto hear = Hear();
        const QString token = Cached().Token;
        const QString noResult = "false none";
        const QString notSent = "false -112";
        const QString nextId = QString::number(servers->Get<Local::ClanHall>().NextId() + 1);
        // clang-format off
        return {
            {"GET getBaseData?username=player&TokenDB=T", [&s, hear] { s.getBaseData(hear); }, "account", "refused"},
            {"GET getAchivementBaseData?username=player&TokenDB=T", [&s, hear, token] { s.getAchivementBaseData(token, "player", hear); }, "record", "record"},
            {"GET getAchivement", [&s, hear] { s.GetAchivementModels(hear); }, "[15]", ""},
            {"GET GetLeaderBord", [&s, hear] { s.GetLeaderBoards(hear); }, "[100]", "none"},
            {"GET GetServers?Language=0", [&s, hear] { s.GetServers(hear); }, "[2]", "none"},
            {"GET AddReport?TokenUser=T&usernameSender=player&usernameTarget=a%26b&msg=3&inLobby=True&isAdmin=False", [&s, hear] { s.AddReport("a&b", 3, true, false, hear); }, "true", "false"},
            {"POST UpdateCustomization", [&s, hear] { s.UpdateCustomization("[]", hear, 0); }, "true", "false"},
            {"GET GetCustomizationList?page=1", [&s, hear] { s.GetCustomizationServer(hear); }, "[68]", "none"},
            {"GET GetProfileByUsername?username=player", [&s, hear] { s.GetProfileUsers("player", hear); }, "record", "record"},
            {"GET GetProfileAchivementByUsername?username=nobody", [&s, hear] { s.GetProfileAchivementByUsername("nobody", hear); }, "record", "record"},
            {"GET GetProfileAchivementByID?id=1001&TokenUser=T", [&s, hear] { s.GetProfileAchivementByID(1001, hear); }, "record", "record"},
            {"GET AddRoomName?username=player&roomName=%D8%B4%D8%A8%3D1&TokenUser=T", [&s, hear] { s.AddRoomName("شب=1", hear); }, "1", "-1"},
            {"GET UpdateRoomName?id=2&NewName=a%20b&TokenUser=T", [&s, hear] { s.UpdateRoomName("a b", 2, hear); }, "true", "false"},
            {"GET SelectRoomNameByUsername?username=player&TokenUser=T", [&s, hear] { s.GetRoomNames(hear); }, "[2]", "none"},
            {"GET SelectRunnedGames", [&s, hear] { s.GetRunnedGames(hear); }, "[0]", "none"},
            {"GET IsRunnedGamesActive?Guid=g", [&s, hear] { s.GetRoomIsActivated("g", hear); }, "false", ""},
            {"POST AddClan?TokenUser=T", [&s, hear] { s.AddClan({.name = "owls"}, hear); }, "true -5", notSent},
            {"POST EditClan?TokenUser=T", [&s, hear] { s.EditClan({.id = 1, .name = "owls&id=7"}, hear); }, "true 1", notSent},
            {"POST AddMemberToClan?TokenUser=T", [&s, hear] { s.AddMemberToClan({.clanID = 1}, hear); }, "false -3", notSent},
            {"POST UpdateMemberStatus?clanId=1&userId=900045&newStatus=1&TokenUser=T", [&s, hear] { s.UpdateMemberStatus(1, 900045, 1, hear); }, "true 1", notSent},
            {"POST ChangeUserType?clanId=1&userId=900045&newUserType=2&TokenUser=T", [&s, hear] { s.ChangeUserType(1, 900045, 2, hear); }, "true 1", notSent},
            {"POST UpdateClanJoinRequestStatus?clanId=1&newStatus=0&TokenUser=T", [&s, hear] { s.UpdateClanJoinRequestStatus(1, 0, hear); }, "true 1", notSent},
            {"POST AddMessage?TokenUser=T", [&s, hear] { s.AddMessage({.ClanID = 1, .Message = "hi"}, hear); }, "true " + nextId, notSent},
            {"GET GetClanMessages?clanId=1&lastMessageId=-1&TokenUser=T", [&s, hear] { s.GetClanMessages(1, -1, hear); }, "true [20]", noResult},
            {"GET DeleteMessage?clanId=1&messageId=3&TokenUser=T", [&s, hear] { s.DeleteMessage(1, 3, hear); }, "false -5", notSent},
            {"GET GetClanMembers?clanId=1&lastMemberId=-1&TokenUser=T", [&s, hear] { s.GetClanMembers(1, -1, hear); }, "true [20]", noResult},
            {"GET GetJoinRequests?clanId=1&TokenUser=T&lastId=-1", [&s, hear] { s.GetJoinRequests(1, -1, hear); }, "true [20]", noResult},
            {"GET GetClanAchievements?clanId=1&lastAchievementId=-1", [&s, hear] { s.GetClanAchievements(1, -1, hear); }, "true [20]", noResult},
            {"GET GetUserAchievements?username=player&lastAchievementId=4", [&s, hear] { s.GetUserAchievements("player", 4, hear); }, "true [3]", noResult},
            {"GET GetUserClanHistory?TokenUser=T&lastHistoryId=-1", [&s, hear] { s.GetUserClanHistory(-1, hear); }, "true [20]", noResult},
            {"GET GetUserArchivedGames?userId=1001&lastGameId=11&TokenUser=T", [&s, hear] { s.GetUserArchivedGames(1001, 11, hear); }, "true [10]", noResult},
            {"GET GetClanById?clanId=7", [&s, hear] { s.GetClanById(7, hear); }, "true none", noResult},
            {"GET GetRandom50Clans", [&s, hear] { s.GetRandom50Clans(hear); }, "true [7]", noResult},
            {"GET GetTopRankedClans?count=5", [&s, hear] { s.GetTopRankedClans(5, hear); }, "true [5]", noResult},
            {"GET SearchClans?name=s%26id%3D7&id=", [&s, hear] { s.SearchClans("s&id=7", {}, hear); }, "true [1]", noResult},
            {"GET GetUserClans?TokenUser=T", [&s, hear] { s.GetUserClans(hear); }, "true [1]", noResult},
            {"GET RemoveMemberFromClan?clanId=1&userId=900045&TokenUser=T", [&s, hear] { s.RemoveMemberFromClan(1, 900045, hear); }, "true 1", notSent},
            {"GET GetUserClans2?ids=1001", [&s, hear] { s.GetUserClans2(hear); }, "true [1]", noResult},
        };
        // clang-format on
    }
};

TEST_F(CallCatalogueTest, EveryCallSendsItsAddressAndReadsTheBackendsAnswer) {
    for (const Call& call : Calls()) {
        EXPECT_EQ(Run(call.start), call.answer) << call.request.toStdString();
        const Local::Request sent = Sent(call.Method()).last();
        EXPECT_EQ(QString(sent.method + ' ' + sent.target).remove("/services/").replace(Cached().Token, "T"),
                  call.request);
        EXPECT_EQ(sent.Header("Token").isEmpty(), call.Method().contains("Runned") || call.Method() == "GetServers");
    }
}

TEST_F(CallCatalogueTest, EveryCallAnswersAFailureAndAllButTheQuietOnesTellOfIt) {
    const QStringList quiet{"getBaseData", "getAchivementBaseData", "GetUserClans", "GetUserClans2"};
    for (const Call& call : Calls()) {
        Https().SetFault("services/" + call.Method(), Local::Fault::Status(500), 1);
        EXPECT_EQ(Run(call.start), call.failure) << call.request.toStdString();
        EXPECT_EQ(Notice().isEmpty(), quiet.contains(call.Method())) << call.request.toStdString();
    }
}

TEST_F(CallCatalogueTest, AReplyThatDoesNotParseIsAFailure) {
    for (const Call& call : Calls()) {
        const bool isNumber = call.failure == "false -112";
        Https().SetFault("services/" + call.Method(), Local::Fault::Rubbish(), 1);
        const QString expected = isNumber                                 ? "false -114"
                                 : call.Method() == "AddRoomName"         ? "-5"
                                 : call.Method() == "IsRunnedGamesActive" ? "false"
                                                                          : call.failure;
        EXPECT_EQ(Run(call.start), expected) << call.request.toStdString();
    }
}

TEST_F(CallCatalogueTest, WithoutAServiceTokenNothingIsSent) {
    Https().SetFault("services/GetTime", Local::Fault::Status(500));
    for (const Call& call : Calls()) {
        const QString expected = call.Method() == "AddReport" ? "" : QString(call.failure).replace("-112", "-111");
        EXPECT_EQ(Run(call.start), expected) << call.request.toStdString();
    }
    EXPECT_EQ(Sent("").size(), Sent("GetTime").size());
}

TEST_F(CallCatalogueTest, OddRepliesHaveTheirOwnOutcomes) {
    struct Case {
        QString method, reply, answer, notice;
    };
    const QString invalid = "پاسخ نامعتبر از سرور دریافت شد.";
    const Case cases[] = {
        {"AddClan", "-1", "true -1", "خطا در ایجاد کلن! کد خطا: -1"},
        {"EditClan", "-1", "false -1", "خطا در ویرایش کلن! کد خطا: -1"},
        {"AddMessage", " 5 ", "true 5", ""},
        {"AddMessage", "3.0", "false -114", invalid},
        {"GetClanById", "", "false none", invalid},
        {"GetClanMessages", "", "false none", invalid},
        {"GetUserClans2", "", "true none", ""},
        {"GetServers", "", "[0]", ""},
        {"GetServers", "\"W10=\"", "[0]", ""},
        {"GetServers", "[]", "none", "خطا در ارتباط اینترنتی شما!"},
        {"getAchivement", "", "none", ""},
        {"getAchivementBaseData", "", "record", ""},
        {"getAchivementBaseData", "null", "none", ""},
        {"AddRoomName", "-5", "-5", "نام انتخابی تکراری است!"},
        {"AddRoomName", "01", "-5", "خطای ناخواسته در فرآیند، مجدد تلاش کنید!"},
        {"AddReport", "TRUE", "true", "گزارش ارسال شد!"},
        {"AddReport", "1", "false", "خطا در گزارش!"},
        {"IsRunnedGamesActive", "true", "false", ""},
    };
    const QList<Call> calls = Calls();
    for (const Case& odd : cases) {
        SCOPED_TRACE((odd.method + ' ' + odd.reply).toStdString());
        Answer(odd.method, odd.reply);
        EXPECT_EQ(Run(std::ranges::find(calls, odd.method, &Call::Method)->start), odd.answer);
        EXPECT_EQ(Notice(), odd.notice);
    }
}

TEST_F(CallCatalogueTest, OnlyAPlainNoSaysThatAGameIsOver) {
    for (const QString& reply : {"1", "", "-1", "false", "0"}) {
        Answer("IsRunnedGamesActive", reply);
        const QString answer = Run([&] { service->GetRoomIsOver("g", [&] { heard.append("over"); }); });
        EXPECT_EQ(answer, reply == "0" ? "over" : "") << reply.toStdString();
    }
}

TEST_F(CallCatalogueTest, ARunningGameCarriesItsRoomEnciphered) {
    Games().OpenRoom({});
    const RoomDefenation room = Games().OpenRoom({.record = {.name = "میز", .phase = Phase::Game}}).Record();
    QList<RunnedGame> games;
    Run([&] { service->GetRunnedGames([&](const auto& running) { games = running.value(); }); });
    ASSERT_EQ(games.size(), 1);
    EXPECT_EQ(RoomDefenation::Parse(game->encrypt.DecryptFromString(games[0].roomDefenation).chopped(1)), room);
    EXPECT_EQ(Run([&] { service->GetRoomIsActivated(games[0].guid, Hear()); }), "true");
}

} // namespace
} // namespace Dravelin
