#pragma once

#include "localserver/accounts/AccountStore.h"
#include "localserver/https/HttpServer.h"
#include "protocol/records/Clan.h"

namespace Dravelin::Local {

/// Answers the older clan calls. Its clans last until the servers stop. `Backend` owns it.
class ClanHall {
public:
    ClanHall(HttpServer& server, AccountStore& accounts);
    ClanHall(const ClanHall&) = delete;

    /// -1 for a player in no clan.
    int ClanIdOf(int userId) const;

private:
    struct Entry {
        /// Its members, and those who ask to be, stand newest first.
        Clan clan;
        int leaderId = 0;
        QList<ClanMessage> messages;
    };
    /// Gets the account of the query's "TokenUser", and answers a code.
    using Mutation = std::function<int(const LoginData& sender, const Request&)>;

    void ServeClanChanges();
    void ServeMemberChanges();
    void ServeBoard();
    void ServeLists();

    Handler ForSender(Mutation mutation) const;
    /// A change that only the leader of the query's clan may make to the member that the query names.
    Handler ForLeader(int tblClansMembers::* field, const QString& valueName);
    Entry* Find(std::optional<int> clanId);
    Entry* LedBy(const LoginData& sender, std::optional<int> clanId);
    void AddMember(Entry& entry, const LoginData& player, bool joined);
    QList<Clan> Clans(const std::function<bool(const Clan&)>& matches) const;

    HttpServer& m_server;
    AccountStore& m_accounts;
    std::map<int, Entry> m_entries;
    int m_lastId = 0;
};

} // namespace Dravelin::Local
