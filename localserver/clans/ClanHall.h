#pragma once

#include "localserver/clans/ClanChat.h"
#include "localserver/clans/ClanEntry.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

/// Keeps the clans, and answers the older calls about them. It also keeps each account's `ClanId`, and whoever sits
/// down at a table carries the clan's name and colour. The ready account has a clan of its own from the start.
class ClanHall : public QObject {
public:
    static constexpr int ReadyClanId = 1;

    explicit ClanHall(Services& services);

    FrameServer& ChatServer() { return *m_chat; }
    ClanEntry* Find(std::optional<int> clanId);
    QList<ClanEntry>& All() { return m_state.entries; }
    /// Of anything that belongs to a clan.
    int NextId() { return ++m_state.lastId; }
    /// The clan as a client gets it, with the first page of its members.
    static Clan RecordOf(const ClanEntry& entry);
    /// Adds to the clan's events. Not saved yet.
    void Note(ClanEntry& entry, ClanEvent event);

private:
    struct State {
        QList<ClanEntry> entries;
        int lastId = 0;

        RECORD(entries, lastId)
    };
    /// Gets the account of the query's "TokenUser", and answers a code.
    using Mutation = std::function<int(Account& sender, const Request&)>;

    void ServeClanChanges();
    void ServeMemberChanges();
    void ServeBoard();
    void ServeLists();

    /// Whatever the change did is saved before its answer.
    Handler ForSender(Mutation mutation);
    int FoundClan(Account& founder, const Clan& wanted);
    int EditClan(Account& editor, const Clan& wanted);
    int Join(const Account& player, ClanEntry* entry);
    int AnswerRequest(const Account& sender, const Request& request);
    int Remove(const Account& sender, const Request& request);
    /// A quota that was lent to the member and has not become the member's own yet.
    void TakeBackQuota(ClanEntry& entry, int userId);
    int ChangeRank(const Account& sender, const Request& request);

    bool IsNameFree(const Clan& clan) const;
    /// The clan of which the player is a member or asks to be.
    const ClanEntry* ClanOf(int userId) const;
    /// -1 for a player in no clan.
    int ClanIdOf(int userId) const;
    void AddMember(ClanEntry& entry, const LoginData& player, int rank, bool joined);
    /// Gives the members the names and avatars that they have now.
    void FollowAccounts();
    QList<Clan> Clans(const std::function<bool(const ClanEntry&)>& matches) const;

    Services& m_services;
    HttpServer& m_server;
    AccountStore& m_accounts;
    State m_state;
    std::unique_ptr<ClanChat> m_chat;
};

} // namespace Dravelin::Local
