#pragma once

#include "core/crypto/EncryptLIB.h"
#include "localserver/accounts/AccountStore.h"
#include "localserver/backend/SmsOutbox.h"
#include "localserver/https/HttpServer.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/service/Services.h"
#include "protocol/records/ServerModel.h"
#include "protocol/rooms/RoomDefenation.h"

namespace Dravelin::Local {

/// Answers the calls of the older web service, those under "services/". A test may change its public members at any
/// time.
class Backend : public QObject {
public:
    struct Report {
        QString sender;
        QString target;
        int message = 0;
    };

    explicit Backend(Services& services);

    /// The newest version, a comma, and "o" when updating to it is optional.
    QString newestVersion = "1.0,o";
    /// In hundredths; an older client cannot sign in.
    int lowestClientVersion = 0;

    SmsOutbox sms;
    QList<Report> reports;

    /// An account, or one of the made-up players.
    std::optional<Account> PlayerById(int id) const;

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
    /// An account, or a simulated member of a room.
    std::optional<Account> PlayerByUsername(const QString& username) const;
    /// Saves the accounts and answers "true".
    Response Changed(Account& account);
    QList<RunnedGame> RunningGames();

    Services& m_services;
    HttpServer& m_server;
    AccountStore& m_accounts;
    GameServers& m_games;
    EncryptLIB m_cipher{{}};
    /// When each running game was first seen.
    QHash<QUuid, QDateTime> m_gameStarts;
};

} // namespace Dravelin::Local
