#include "localserver/clans/ClanHall.h"

#include "core/Time.h"
#include "localserver/backend/SampleData.h"
#include "localserver/https/Replies.h"

namespace Dravelin::Local {

namespace {

constexpr int Joined = 1;
constexpr int ListLength = 50;

enum Outcome { Accepted = 1, UnknownSender = -1, NotAllowed = -2, NotFound = -3, Taken = -4 };

bool HasJoined(const tblClansMembers& member) {
    return member.joinedRequested == Joined;
}

bool IsMember(const Clan& clan, int userId) {
    return std::ranges::any_of(clan.ClansMembers, [userId](const tblClansMembers& member) {
        return member.userID == userId && HasJoined(member);
    });
}

} // namespace

ClanHall::ClanHall(Services& services) : m_server(services.Https()), m_accounts(services.Accounts()) {
    services.State().Keep("clans", m_state);
    ServeClanChanges();
    ServeMemberChanges();
    ServeBoard();
    ServeLists();
}

int ClanHall::ClanIdOf(int userId) const {
    const QList<Clan> own = Clans([userId](const Clan& clan) { return IsMember(clan, userId); });
    return own.isEmpty() ? -1 : own.first().id;
}

void ClanHall::ServeClanChanges() {
    Post(m_server, "AddClan", ForSender([this](const LoginData& sender, const Request& request) -> int {
             Clan clan = BodyOf<Clan>(request).value_or(Clan{});
             if (clan.name.isEmpty() || ClanIdOf(sender.ID) != -1)
                 return NotAllowed;
             if (!Clans([&](const Clan& other) { return other.name == clan.name; }).isEmpty())
                 return Taken;
             clan.id = clan.Code = ++m_state.lastId;
             clan.createDate = Time::UtcNow();
             clan.ClansMembers.clear();
             m_state.entries.append({clan, sender.ID});
             AddMember(m_state.entries.last(), sender, true);
             return clan.id;
         }));
    Post(m_server, "EditClan", ForSender([this](const LoginData& sender, const Request& request) {
             Clan clan = BodyOf<Clan>(request).value_or(Clan{});
             Entry* entry = LedBy(sender, clan.id);
             if (!entry)
                 return NotAllowed;
             clan.ClansMembers = entry->clan.ClansMembers;
             entry->clan = clan;
             return Accepted;
         }));
    Post(m_server, "UpdateClanJoinRequestStatus", ForSender([this](const LoginData& sender, const Request& request) {
             Entry* entry = LedBy(sender, request.Number("clanId"));
             if (!entry)
                 return NotAllowed;
             entry->clan.activeJoinRequest = request.Number("newStatus").value_or(0);
             return Accepted;
         }));
}

void ClanHall::ServeMemberChanges() {
    Post(m_server, "AddMemberToClan", ForSender([this](const LoginData& sender, const Request& request) {
             Entry* entry = Find(BodyOf<tblClansMembers>(request).value_or(tblClansMembers{}).clanID);
             if (!entry)
                 return NotFound;
             if (ClanIdOf(sender.ID) != -1 ||
                 std::ranges::count(entry->clan.ClansMembers, sender.ID, &tblClansMembers::userID) > 0)
                 return Taken;
             AddMember(*entry, sender, false);
             return Accepted;
         }));
    Get(m_server, "RemoveMemberFromClan", ForSender([this](const LoginData& sender, const Request& request) {
            const std::optional<int> userId = request.Number("userId");
            Entry* entry =
                userId == sender.ID ? Find(request.Number("clanId")) : LedBy(sender, request.Number("clanId"));
            if (!entry)
                return NotAllowed;
            const auto isMeant = [&](const tblClansMembers& member) { return member.userID == userId; };
            return entry->clan.ClansMembers.removeIf(isMeant) > 0 ? Accepted : NotFound;
        }));
    Post(m_server, "UpdateMemberStatus", ForLeader(&tblClansMembers::joinedRequested, "newStatus"));
    Post(m_server, "ChangeUserType", ForLeader(&tblClansMembers::userType, "newUserType"));
}

void ClanHall::ServeBoard() {
    Post(m_server, "AddMessage", ForSender([this](const LoginData& sender, const Request& request) -> int {
             const ClanMessage message = BodyOf<ClanMessage>(request).value_or(ClanMessage{});
             Entry* entry = Find(message.ClanID);
             if (!entry || !IsMember(entry->clan, sender.ID))
                 return NotAllowed;
             entry->messages.prepend({++m_state.lastId, message.ClanID, sender.ID, Time::UtcNow(), message.Message, 0,
                                      0, sender.DisplayName, QString::number(sender.Avatar)});
             return m_state.lastId;
         }));
    Get(m_server, "DeleteMessage", ForSender([this](const LoginData& sender, const Request& request) {
            Entry* entry = Find(request.Number("clanId"));
            const auto isMeant = [&](const ClanMessage& message) {
                return message.Id == request.Number("messageId") &&
                       (message.UserID == sender.ID || entry->leaderId == sender.ID);
            };
            return entry && entry->messages.removeIf(isMeant) > 0 ? Accepted : NotFound;
        }));
    Get(m_server, "GetClanMessages", [this](const Request& request) {
        const Account* reader = m_accounts.ByToken(request.Value("TokenUser"));
        const Entry* entry = Find(request.Number("clanId"));
        if (!reader || !entry || !IsMember(entry->clan, reader->profile.ID))
            return Response::Status(403);
        return RecordReply(PageAfter(entry->messages, &ClanMessage::Id, request.Number("lastMessageId")));
    });
}

void ClanHall::ServeLists() {
    const auto members = [this](bool joined, const QString& lastIdName) {
        return [=, this](const Request& request) {
            if (!m_accounts.ByToken(request.Value("TokenUser")))
                return Response::Status(401);
            const Entry* entry = Find(request.Number("clanId"));
            QList<tblClansMembers> rows = entry ? entry->clan.ClansMembers : QList<tblClansMembers>();
            rows.removeIf([joined](const tblClansMembers& member) { return HasJoined(member) != joined; });
            return RecordReply(PageAfter(rows, &tblClansMembers::Id, request.Number(lastIdName)));
        };
    };
    const auto clansOf = [this](int userId) {
        return RecordReply(Clans([userId](const Clan& clan) { return IsMember(clan, userId); }));
    };
    const auto all = [this] { return Clans([](const Clan&) { return true; }); };

    Get(m_server, "GetClanMembers", members(true, "lastMemberId"));
    Get(m_server, "GetJoinRequests", members(false, "lastId"));
    Get(m_server, "GetClanAchievements", [this](const Request& request) {
        const Entry* entry = Find(request.Number("clanId"));
        return RecordReply(PageAfter(entry ? entry->clan.ClansAchivements : QList<tblClansAchivements>(),
                                     &tblClansAchivements::id, request.Number("lastAchievementId")));
    });
    Get(m_server, "GetClanById", [this](const Request& request) {
        const QList<Clan> found = Clans([&](const Clan& clan) { return clan.id == request.Number("clanId"); });
        return found.isEmpty() ? Response::Text("null") : RecordReply(found.first());
    });
    Get(m_server, "GetRandom50Clans", [all](const Request&) { return RecordReply(all().mid(0, ListLength)); });
    Get(m_server, "GetTopRankedClans", [all](const Request& request) {
        QList<Clan> clans = all();
        std::ranges::sort(clans, std::greater(), &Clan::score);
        return RecordReply(clans.mid(0, std::clamp(request.Number("count").value_or(0), 0, ListLength)));
    });
    Get(m_server, "SearchClans", [this](const Request& request) {
        return RecordReply(Clans([&, id = request.Number("id")](const Clan& clan) {
            return id ? clan.id == id : clan.name.contains(request.Value("name"), Qt::CaseInsensitive);
        }));
    });
    Get(m_server, "GetUserClans", [this, clansOf](const Request& request) {
        const Account* account = m_accounts.ByToken(request.Value("TokenUser"));
        return account ? clansOf(account->profile.ID) : Response::Status(401);
    });
    Get(m_server, "GetUserClans2",
        [clansOf](const Request& request) { return clansOf(request.Number("ids").value_or(0)); });
    Get(m_server, "GetUserClanHistory", [this](const Request& request) {
        const Account* account = m_accounts.ByToken(request.Value("TokenUser"));
        if (!account)
            return Response::Status(401);
        return RecordReply(
            PageAfter(SampleData::PastClans(*account), &ClanMembershipHistory::id, request.Number("lastHistoryId")));
    });
}

Handler ClanHall::ForSender(Mutation mutation) {
    return [this, mutation](const Request& request) {
        const Account* sender = m_accounts.ByToken(request.Value("TokenUser"));
        if (!sender)
            return Code(UnknownSender);
        const int code = mutation(sender->profile, request);
        for (Account& account : m_accounts.All())
            account.profile.ClanId = ClanIdOf(account.profile.ID);
        m_accounts.Save();
        return Code(code);
    };
}

Handler ClanHall::ForLeader(int tblClansMembers::* field, const QString& valueName) {
    return ForSender([=, this](const LoginData& sender, const Request& request) {
        Entry* entry = LedBy(sender, request.Number("clanId"));
        if (!entry)
            return NotAllowed;
        QList<tblClansMembers>& members = entry->clan.ClansMembers;
        const auto member = std::ranges::find(members, request.Number("userId").value_or(0), &tblClansMembers::userID);
        if (member == members.end())
            return NotFound;
        (*member).*field = request.Number(valueName).value_or(0);
        return Accepted;
    });
}

ClanHall::Entry* ClanHall::Find(std::optional<int> clanId) {
    const auto found = std::ranges::find(m_state.entries, clanId, [](const Entry& entry) { return entry.clan.id; });
    return found == m_state.entries.end() ? nullptr : &*found;
}

ClanHall::Entry* ClanHall::LedBy(const LoginData& sender, std::optional<int> clanId) {
    Entry* entry = Find(clanId);
    return entry && entry->leaderId == sender.ID ? entry : nullptr;
}

void ClanHall::AddMember(Entry& entry, const LoginData& player, bool joined) {
    entry.clan.ClansMembers.prepend({.Id = ++m_state.lastId,
                                     .clanID = entry.clan.id,
                                     .userID = player.ID,
                                     .joinedRequested = joined ? Joined : 0,
                                     .DisplayName = player.DisplayName,
                                     .username = player.Username,
                                     .avatar = QString::number(player.Avatar),
                                     .requestDate = Time::UtcNow()});
}

QList<Clan> ClanHall::Clans(const std::function<bool(const Clan&)>& matches) const {
    QList<Clan> clans;
    for (const Entry& entry : m_state.entries) {
        if (matches(entry.clan)) {
            clans.append(entry.clan);
            clans.last().memberCount = int(std::ranges::count_if(entry.clan.ClansMembers, HasJoined));
        }
    }
    return clans;
}

} // namespace Dravelin::Local
