#pragma once

#include "api/ApiOptions.h"
#include "localserver/accounts/AccountStore.h"
#include "localserver/assets/AssetHost.h"
#include "localserver/backend/Backend.h"
#include "localserver/game/GameRigging.h"
#include "localserver/https/Certificate.h"
#include "localserver/https/HttpServer.h"
#include "localserver/rooms/GameServers.h"

namespace Dravelin::Local {

/// Everything that stands in for the game's servers, on loopback and on the thread that makes it. Owned by a test or by
/// the program `dravelin-servers`; never part of the client.
class LocalServers {
public:
    struct Options {
        /// Where the certificate and the accounts are kept between runs. Without it nothing is kept.
        QString dataFolder;
        /// 0 takes a free one.
        quint16 httpsPort = 0;
    };

    /// Throws when a port is taken or the data folder is unusable.
    explicit LocalServers(const Options& options);
    LocalServers() : LocalServers(Options()) {}
    ~LocalServers();

    /// The backend of all three roles, and the asset host.
    HttpServer& Https() { return m_https; }
    AccountStore& Accounts() { return m_accounts; }
    AssetHost& Assets() { return m_assets; }
    /// The lobby, the rooms and the matchmaker.
    GameServers& Games() { return m_games; }
    GameRigging& Rigging() { return m_rigging; }
    Local::Backend& Backend() { return m_backend; }
    QString Pin() const { return m_certificate.Pin(); }

    /// What leads a client here: its options for the backend, and the whole of its settings file.
    ApiOptions ClientApiOptions() const;
    Json ClientSettingsFile() const;

private:
    Certificate m_certificate;
    AccountStore m_accounts;
    GameRigging m_rigging;
    GameServers m_games{m_accounts};
    HttpServer m_https;
    AssetHost m_assets{m_https, Pin()};
    Local::Backend m_backend{m_https, m_accounts};
};

} // namespace Dravelin::Local
