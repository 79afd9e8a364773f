#include "api/ApiClient.h"
#include "localserver/LocalServers.h"
#include "tests/support/SceneTest.h"

#include <QRandomGenerator>
#include <QTcpServer>

namespace Dravelin::Local {
namespace {

class ServicesTest : public SceneTest {
public:
    /// Below those that systems hand out, so that no other test takes it between two runs.
    quint16 FreePort() const {
        for (QTcpServer server;;) {
            if (server.listen(QHostAddress::LocalHost, quint16(QRandomGenerator::global()->bounded(20'000, 30'000))))
                return server.serverPort();
        }
    }

    LocalServers::Options options{dataFolder.filePath("servers")};
};

TEST_F(ServicesTest, ThePortsOutliveARestartUnlessTheyAreTaken) {
    options.httpsPort = FreePort();
    const quint16 port = LocalServers(options).Https().Port();
    options.httpsPort = 0;
    EXPECT_EQ(LocalServers(options).Https().Port(), port);

    QTcpServer intruder;
    ASSERT_TRUE(intruder.listen(QHostAddress::LocalHost, port));
    EXPECT_NE(LocalServers(options).Https().Port(), port);
    options.httpsPort = port;
    EXPECT_THROW(LocalServers{options}, std::runtime_error) << "a port that was asked for is not replaced";
}

TEST_F(ServicesTest, NoKillCanPartTheGemsFromWhatTheyBought) {
    constexpr int frames = 1;
    constexpr int item = 3;
    LocalServers servers(options);
    Account& buyer = servers.Accounts().Ready();
    const int gems = buyer.profile.Gem;
    QList<std::pair<bool, bool>> written;
    servers.State().Write("witness", [&] {
        written.append({buyer.profile.Gem < gems, buyer.Owns(frames, item)});
        return Json();
    });

    const QString token = servers.Accounts().IssueToken(buyer);
    const auto client = FromJson<ApiOptions>(servers.clientSettings["api"]);
    const auto api = std::make_shared<ApiClient>(client.endpoints[0], client, [token] { return token; });
    const QString purchase = "services/UpdateCustomizationNew?usernameSender=%1&TokenUser=%2&category=%3&idItem=%4";
    const auto answer = Await(api->GetAsync(purchase.arg(buyer.profile.Username, token).arg(frames).arg(item)));
    ASSERT_TRUE(answer.IsSuccess());

    ASSERT_FALSE(written.isEmpty());
    EXPECT_EQ(written.last(), std::pair(true, true)) << "before the answer";
    for (const auto& [isPaid, isOwned] : written)
        EXPECT_EQ(isPaid, isOwned);
    StateFile kept(options.dataFolder + "/state.json");
    EXPECT_TRUE(AccountStore(kept).Ready().Owns(frames, item));
}

} // namespace
} // namespace Dravelin::Local
