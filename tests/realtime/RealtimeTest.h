#pragma once

#include "localserver/realtime/RealtimeService.h"
#include "localserver/service/Services.h"
#include "realtime/client/RealtimeClient.h"
#include "tests/support/core/CoreTest.h"
#include "transport/http/PinnedCertificateHandler.h"

#include <QTemporaryDir>

namespace Dravelin::Realtime {

/// A messaging service, and whatever a test lets talk to it.
class RealtimeTest : public CoreTest {
public:
    struct Servers : Local::Services {
        explicit Servers(const QString& folder) : Services({.dataFolder = folder}) { Add<Local::RealtimeService>(); }
    };

    /// The folder goes once no store works in it.
    ~RealtimeTest() override { Detail::EndTasks(); }

    RealtimeClientOptions Options() const {
        return {.ReconnectJitterRatio = 0,
                .CertificateHandler =
                    std::make_shared<PinnedCertificateHandler>("realtime", QStringList{servers->Pin()})};
    }
    Local::RealtimeService& Service() { return servers->Get<Local::RealtimeService>(); }
    Local::Account& Account(const QString& username) {
        Local::Account* known = servers->Accounts().ByUsername(username);
        return known ? *known : servers->Accounts().Create(username, "secret", username);
    }
    void Connect(RealtimeClient& client, const QString& username) {
        Await(
            client.ConnectAsync(Service().Address(), servers->Accounts().IssueToken(Account(username)), username, {}));
    }

    QTemporaryDir folder;
    std::unique_ptr<Servers> servers = std::make_unique<Servers>(folder.filePath("servers"));
};

} // namespace Dravelin::Realtime
