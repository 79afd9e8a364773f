#pragma once

#include "core/crypto/EncryptLIB.h"
#include "localserver/accounts/AccountStore.h"
#include "localserver/backend/ClanHall.h"
#include "localserver/backend/SmsOutbox.h"
#include "localserver/https/HttpServer.h"
#include "protocol/records/BaseInfo.h"
#include "protocol/records/ServerModel.h"
#include "protocol/rooms/RoomDefenation.h"
#include "protocol/rooms/RoomUser.h"

namespace Dravelin::Local {

/// Answers the calls of the older web service, those under "services/". `LocalServers` owns it; a test may change its
/// public members at any time.
class Backend {
public:
    struct Report {
        QString sender;
        QString target;
        int message = 0;
    };

    Backend(HttpServer& server, AccountStore& accounts);
    Backend(const Backend&) = delete;

    /// The newest version, a comma, and "o" when updating to it is optional.
    QString newestVersion = "1.0,o";
    /// In hundredths; an older client cannot sign in.
    int lowestClientVersion = 0;
    /// With one entry on the message board.
    BaseInfo baseInfo;

    /// Where the lobby listens, and the rooms that it holds. Those in a game can be watched.
    quint16 lobbyPort = 0;
    std::function<QList<RoomDefenation>()> rooms = [] { return QList<RoomDefenation>(); };
    /// The member of that user name in any room; the simulated ones have a profile although they have no account.
    std::function<std::optional<RoomUser>(const QString&)> roomMember = [](const QString&) { return std::nullopt; };

    SmsOutbox sms;
    QList<Report> reports;

private:
    void ServeVersion();
    void ServeSignIn();
    void ServeRegistration();
    void ServeAccountChanges();
    void ServeEconomy();
    void ServeAchievements();
    void ServeProfiles();
    void ServeRoomNames();
    void ServeGames();

    /// The account as the client gets it.
    LoginData RecordOf(const Account& account, const QString& token) const;
    Response SignIn(const Request& request, Account* account, const QString& token);
    Response Register(const Request& request);
    /// The account that the query's "username" and "TokenUser" name together.
    Account* Sender(const Request& request, const QString& tokenName = "TokenUser") const;
    /// An account, or one of the made-up players.
    std::optional<Account> PlayerById(int id) const;
    std::optional<Account> PlayerByUsername(const QString& username) const;
    /// Saves the accounts and answers "true".
    Response Changed(Account& account);
    QList<RunnedGame> RunningGames();

    HttpServer& m_server;
    AccountStore& m_accounts;
    ClanHall m_clans;
    EncryptLIB m_cipher{{}};
    /// When each running game was first seen.
    QHash<QUuid, QDateTime> m_gameStarts;
};

} // namespace Dravelin::Local
