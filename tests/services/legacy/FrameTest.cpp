#include "services/hub/ServiceHub.h"
#include "tests/services/legacy/ServiceTest.h"

#include "localserver/backend/Backend.h"
#include "settings/Dal.h"

namespace Dravelin {
namespace {

using Local::Fault;
using FrameTest = ServiceTest;

TEST_F(FrameTest, TheVersionCheckComparesNumbers) {
    game->Version = 1.4f;
    const std::pair<const char*, const char*> cases[] = {
        {"1.5,o", "true true false"},   {"1.5,O", "true true false"},   {"1/5,f", "true true true"},
        {"1\\4,f", "true false false"}, {"1.40,f", "true false false"}, {"1.39,f", "true false false"},
        {"10.0,", "true true true"},    {"1.5", "false false false"},   {"new,o", "false false false"},
        {"nan,o", "false false false"},
    };
    for (const auto& [version, outcome] : cases) {
        servers->Get<Local::Backend>().newestVersion = version;
        heard.clear();
        service->GetVersionBaseInfo(Hear());
        service->CheckVersion({});
        Settle();
        EXPECT_EQ(heard, QStringList{outcome}) << version;
    }
    EXPECT_EQ(game->baseINFO.GemCreateRoom, servers->baseInfo.GemCreateRoom);
    EXPECT_TRUE(Logged(R"("new,o" is no version)"));
}

TEST_F(FrameTest, AnUnusableVersionReplyIsAFailure) {
    for (const Fault& fault : {Fault::Rubbish(), Fault::Dropped(), Fault::Status(500), Fault::Status(200, ""),
                               Fault::Status(200, R"({"version":"1.0,o"})")}) {
        Https().SetFault("services/GetBaseInfoGameVersion", fault, 1);
        heard.clear();
        service->GetVersionBaseInfo(Hear());
        Settle();
        EXPECT_EQ(heard, QStringList{"false false false"});
    }
    EXPECT_EQ(LogLines().filter("The version check failed").size(), 5) << "players only read of their network";
}

TEST_F(FrameTest, TheLoaderStaysUpUntilTheLastCallHasEnded) {
    int changes = 0;
    QObject::connect(ui->PanelLoader, &QQuickItem::visibleChanged, ui, [&] { ++changes; });
    Hold("GetServers", [&] { service->GetServers(Hear()); });
    service->GetLeaderBoards([&](const auto&) { service->GetRunnedGames(Hear()); });
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 1; }));
    EXPECT_TRUE(ui->GetLoaderVisible());
    Release();
    EXPECT_EQ(heard, (QStringList{"[0]", "[2]"}));
    EXPECT_EQ(changes, 2);
    ui->PanelLoader->disconnect(ui);
}

TEST_F(FrameTest, TheLoaderLeavesARunningGameAndWhatTheClientReadsByItselfAlone) {
    Hold("GetProfileAchivementByUsername", [&] { service->GetProfileAchivementByUsername("player", Hear()); });
    EXPECT_TRUE(ui->GetLoaderVisible());
    show(ui->panelGame);
    Frames();
    EXPECT_FALSE(ui->GetLoaderVisible());
    service->AddReport("player", -1, true, false, Hear());
    EXPECT_FALSE(ui->GetLoaderVisible());
    Release();

    hide(ui->panelGame);
    service->GetUserClans(Hear());
    EXPECT_FALSE(ui->GetLoaderVisible()) << "the player goes on meanwhile";
    Settle();
}

TEST_F(FrameTest, WithoutItsEndpointACallFailsAtOnceAndShowsNoLoader) {
    destroy(ServiceHub::Instance);
    service->GetUserClans(Hear());
    EXPECT_EQ(heard, QStringList{"false none"});
    EXPECT_FALSE(ui->GetLoaderVisible());
}

TEST_F(FrameTest, ACallbackThatThrowsStillTakesTheLoaderDownAndIsNotCalledAgain) {
    int calls = 0;
    service->GetRunnedGames([&](const auto&) {
        ++calls;
        throw JsonError("from the caller");
    });
    Settle();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Notice(), "");
}

TEST_F(FrameTest, SigningOutOrHidingTheServiceDropsPendingCalls) {
    const Action ends[] = {[&] { service->CancelRequestsForLogout(); }, [&] { hide(service->element()); }};
    for (const Action& end : ends) {
        Hold("GetLeaderBord", [&] { service->GetLeaderBoards(Hear()); });
        service->GetProfileUsers("player", Hear());
        end();
        EXPECT_FALSE(ui->GetLoaderVisible());
        Release();
        EXPECT_EQ(heard, QStringList());
        EXPECT_EQ(Notice(), "");
    }
}

TEST_F(FrameTest, SigningOutEverywhereEndsAllTokensAndRunsOneAtATime) {
    SignIn();
    service->LogoutEverywhere("player", "not the token", Hear());
    Settle();
    EXPECT_TRUE(Logged("[Logout] Server confirmation failed: Http (HTTP 401)."));

    service->LogoutEverywhere("player", Dal::GetTokenDB(), Hear());
    service->LogoutEverywhere("player", Dal::GetTokenDB(), Hear());
    EXPECT_TRUE(ui->GetLoaderVisible());
    Settle();
    EXPECT_EQ(heard, (QStringList{"false", "false", "true"}));
    EXPECT_FALSE(servers->Accounts().ByToken(Dal::GetTokenDB()));
}

TEST_F(FrameTest, ASignOutThatIsCutShortIsQuiet) {
    Hold("LogoutEverywhere", [&] { service->LogoutEverywhere("player", "token", Hear()); });
    service->CancelRequestsForLogout();
    Release();
    EXPECT_EQ(heard, QStringList());

    Hold("LogoutEverywhere", [&] { service->LogoutEverywhere("player", "token", Hear()); });
    hide(service->element());
    Release();
    EXPECT_EQ(heard, QStringList{"false"});
    EXPECT_FALSE(Logged("[Logout]"));
}

} // namespace
} // namespace Dravelin
