#include "localserver/LocalServers.h"

#include "assets/DevelopmentSettings.h"
#include "engine/platform/Platform.h"
#include "localserver/customization/CustomizationCalls.h"
#include "localserver/game/SimulatedGame.h"
#include "localserver/https/BackendClock.h"

namespace Dravelin::Local {

namespace {

QString KeptFile(const LocalServers::Options& options, const QString& name) {
    return options.dataFolder.isEmpty() ? QString() : QDir(options.dataFolder).filePath(name);
}

} // namespace

LocalServers::LocalServers(const Options& options)
    : m_certificate(options.dataFolder.isEmpty() ? Certificate::Make()
                                                 : Certificate::LoadOrMake(KeptFile(options, "certificate.pem"))),
      m_accounts(KeptFile(options, "accounts.json")), m_https(m_certificate, options.httpsPort) {
    ServeClock(m_https);
    ServeCustomization(m_https, m_accounts);

    m_games.makeGame = [this](Room& room) { return SimulatedGame::Make(room, m_rigging); };
    m_games.prices = [this] { return m_backend.baseInfo; };
    m_backend.lobbyPort = quint16(m_games.LobbyServer().Port());
    m_backend.roomMember = [this](const QString& username) -> std::optional<RoomUser> {
        for (Room* room : m_games.Rooms())
            if (const Room::Member* member = room->MemberNamed(username))
                return member->user;
        return std::nullopt;
    };
    m_backend.rooms = [this] {
        QList<RoomDefenation> records;
        for (const Room* room : m_games.Rooms())
            records.append(room->Record());
        return records;
    };
}

LocalServers::~LocalServers() = default;

ApiOptions LocalServers::ClientApiOptions() const {
    const ApiHost host{m_https.BaseUrl(), CertificateMode::Pinned, {Pin()}};
    ApiOptions options;
    for (const EndpointId id : {EndpointId::Main, EndpointId::Clan, EndpointId::Social})
        options.endpoints.append({.id = id, .hosts = {host}});
    return options;
}

Json LocalServers::ClientSettingsFile() const {
    Json settings;
    settings["api"] = ToJson(ClientApiOptions());
    settings["assets"] = ToJson(m_assets.ClientOptions());
    settings["matchmaker"] = ToJson(m_games.ClientMatchmakerSettings());
    settings["linux"] = ToJson(LinuxSettings{.needsNetwork = false});
    settings["development"] = ToJson(DevelopmentSettings{.editor = true});
    return settings;
}

} // namespace Dravelin::Local
