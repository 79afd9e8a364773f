#include "app/startup/GameManager.h"
#include "app/startup/servers/ServerChoice.h"
#include "net/NetworkManager.h"
#include "settings/Dal.h"
#include "tests/support/walk/ClientWalk.h"

namespace Dravelin {
namespace {

TEST(ServerChoice, ListsWhatTheAccountMayUse) {
    const QList<ServerModel> servers{
        {.ServerName = "future", .ServerForAult = true, .MinVers = 1.5f, .ServerLimits = "vip", .SortID = 9},
        {.ServerName = "young", .SortID = 2},
        {.ServerName = "adult", .ServerForAult = true, .SortID = 2},
        {.ServerName = "veteran", .ServerForAult = true, .SortID = 1, .ServerLimitByGameCount = 10},
        {.ServerName = "clan",
         .ServerForAult = true,
         .SortID = 3,
         .ServerLimitByGameCount = 99,
         .ClanMemberPermission = true},
        {.ServerName = "tagged", .ServerLimits = "vip", .SortID = 4, .ServerLimitByGameCount = 99},
    };
    const std::tuple<LoginData, bool, QString> cases[] = {
        {{.Age = 17}, true, "young"},
        {{.Win = 5, .Loose = 4, .Age = 18}, false, "adult"},
        {{.Win = 5, .Loose = 5, .AccType = 1, .Age = 18}, true, "veteran adult clan"},
        {{.Age = 25, .ServerIncludesList = "a,vip"}, false, "adult tagged"},
        {{.Age = 25, .ServerListLimits = "vip,b"}, true, "tagged"},
        {{.AccType = 2}, false, "veteran young adult clan tagged future"},
    };
    for (const auto& [account, isInClan, expected] : cases) {
        QStringList names;
        for (const ServerModel& server : ServersFor(account, isInClan, 1.4f, servers))
            names += server.ServerName;
        EXPECT_EQ(names.join(' '), expected);
    }
}

using ServerList = ClientWalk;

TEST_F(ServerList, OpensOnlyWithEnoughKeys) {
    LaunchToMainPage();
    GameManager::instance->baseINFO.KeyGame = GameManager::instance->CashUserData->Key + 1;
    Click("rooms");
    EXPECT_TRUE(Shows("کلید کافی ندارید!"));
    EXPECT_TRUE(FindShown("quickMatch"));
}

TEST_F(ServerList, CanBeAskedForAgainAndConnectsToTheChosenServer) {
    LaunchToMainPage();
    Https().SetFault("services/GetServer", Local::Fault::Status(500), 1);
    Click("rooms");
    Tap("تلاش دوباره");
    Advance(3.1);
    Tap("ورود");
    ASSERT_TRUE(Dal::GetServerModel());
    EXPECT_EQ(NetworkManager::instance->ServerPort, Dal::GetServerModel()->ServerPort);
    EXPECT_TRUE(NetworkManager::instance->isRuning);
    EXPECT_FALSE(FindShown("انتخاب سرور"));
}

} // namespace
} // namespace Dravelin
