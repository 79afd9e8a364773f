#pragma once

#include "localserver/clans/ClanEntry.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

class Backend;
class ClanHall;
struct GameReport;

/// Answers the newer clan calls: a clan's summary, members and records, its achievements, and what its creator gives
/// out of the treasury.
class ClanOffice : public QObject {
public:
    explicit ClanOffice(Services& services);

private:
    using ClanAnswer = std::function<Response(const LoginData& sender, ClanEntry&, const Request&)>;

    void ServeMembers();
    void ServeRecords();
    void ServeAchievements();
    void ServeEconomy();
    /// Of the clan that the path names.
    void ServeClan(const QByteArray& method, const QString& path, ClanAnswer answer);

    Response Members(const LoginData& reader, const ClanEntry& entry, const Request& request) const;
    Response SetTitle(const LoginData& sender, ClanEntry& entry, const Request& request);
    Response Activity(const ClanEntry& entry, const Request& request) const;
    Response Claim(const LoginData& sender, ClanEntry& entry, const Request& request);
    Response Transfer(const Account& sender, const Request& request);
    Response Grant(const Account& sender, const Request& request);

    /// Adds a finished game to the day of each clan that had members in it.
    void CountGame(const GameReport& report);
    Json Statistics(const ClanEntry& entry) const;
    /// Why the player cannot be made a special user; null when nothing is in the way.
    const char* Obstacle(const ClanEntry& entry, int userId) const;
    qint64 MinutesOf(int userId) const;
    QString NameOf(int userId) const;

    /// What an operation was answered with, whichever clan it was for; null when its id has not been seen.
    Json TransferOf(const QUuid& operation) const;
    Json GrantOf(const QUuid& operation) const;
    /// The answer to an operation whose id has been seen before. It changes nothing, whatever has become of rights and
    /// balances since.
    std::optional<Response> Repeated(const QUuid& operation, const Json& values) const;

    Services& m_services;
    ClanHall& m_hall;
    Backend& m_backend;
};

} // namespace Dravelin::Local
