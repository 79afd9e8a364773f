#pragma once

#include "localserver/service/Services.h"
#include "protocol/records/Clan.h"

namespace Dravelin::Local {

/// Answers the older clan calls, and keeps each account's `ClanId`.
class ClanHall : public QObject {
public:
    explicit ClanHall(Services& services);

private:
    struct Entry {
        /// Its members, and those who ask to be, stand newest first.
        Clan clan;
        int leaderId = 0;
        QList<ClanMessage> messages;

        RECORD(clan, leaderId, messages)
    };
    struct State {
        QList<Entry> entries;
        /// Of clans, members and messages.
        int lastId = 0;

        RECORD(entries, lastId)
    };
    /// Gets the account of the query's "TokenUser", and answers a code.
    using Mutation = std::function<int(const LoginData& sender, const Request&)>;

    void ServeClanChanges();
    void ServeMemberChanges();
    void ServeBoard();
    void ServeLists();

    /// Whatever the change did is saved before its answer.
    Handler ForSender(Mutation mutation);
    /// A change that only the leader of the query's clan may make to the member that the query names.
    Handler ForLeader(int tblClansMembers::* field, const QString& valueName);
    Entry* Find(std::optional<int> clanId);
    Entry* LedBy(const LoginData& sender, std::optional<int> clanId);
    /// -1 for a player in no clan.
    int ClanIdOf(int userId) const;
    void AddMember(Entry& entry, const LoginData& player, bool joined);
    QList<Clan> Clans(const std::function<bool(const Clan&)>& matches) const;

    HttpServer& m_server;
    AccountStore& m_accounts;
    State m_state;
};

} // namespace Dravelin::Local
