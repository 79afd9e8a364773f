/*
 * Answers the HTTP calls about clans from one list of entries that all handlers share. A call that
 * changes something runs through ForSender, which finds the account behind the token, makes the
 * change, brings every account's ClanId into line and saves before the code goes out. Calls that
 * read send copies, cut to a page or a fixed length where lists can be long. Pointers into the
 * list last only until it grows, so each request looks its clan up afresh. Changes to a board are
 * also passed to the chat server, which asks back here who may read.
 */
#include "localserver/clans/ClanHall.h"

#include "core/Time.h"
#include "localserver/backend/SampleData.h"
#include "localserver/clans/SampleClans.h"
#include "localserver/https/Replies.h"
#include "localserver/rooms/GameServers.h"
#include "protocol/AccessType.h"
#include "protocol/clans/ClanChatSettings.h"
#include "protocol/rooms/RoomUser.h"

namespace Dravelin::Local {

namespace {

constexpr int ListLength = 50;
constexpr int PageSize = 20;
constexpr int Capacity = 60;
constexpr int ShortestName = 4;
constexpr int SecondsToApproveName = 60;
constexpr int MostReturns = 3;

/// Each call has a table of its own.
enum Outcome {
    // The same number means different things to different calls: -1 is a taken name to a founder,
    // but a clan that cannot be found or managed to an editor. A new code has to be checked
    // against the others that its own call can answer.
    Accepted = 1,
    Failed = -2,
    NameTaken = -1,
    NoSuchClan = -1,
    HasClan = -3,
    SignedOut = -3,
    TooFewGems = -3,
    NameTooShort = -4,
    NotAllowed = -5,
    InAnotherClan = -5,
    NewNameTaken = -6,
    NoSuchMember = -7,
    IsClosed = -10,
    IsFull = -11
};

bool IsStaff(const LoginData& player) {
    return player.AccType >= AccessType::GameManager;
}

// Ranks count up from 0 for the creator, so creators and leaders pass. Somebody outside, or still
// asking to join, ranks as Outsider, the highest number, and fails unless they are staff.
bool MayManage(const LoginData& player, const ClanEntry& entry) {
    return IsStaff(player) || entry.RankOf(player.ID) <= ClanEntry::Leader;
}

/// Over a member of the clan. Nobody outranks its creator.
bool Outranks(const LoginData& player, const ClanEntry& entry, const tblClansMembers& member) {
    // The creator test comes first, so it binds staff too. Between members the ranks must differ:
    // a leader (1) outranks a co-leader (2) but not another leader, and a co-leader outranks
    // nobody, because MayManage stops at Leader.
    return member.userType != ClanEntry::Creator &&
           (IsStaff(player) || (MayManage(player, entry) && entry.RankOf(player.ID) < member.userType));
}

/// Of all the filters that are on; without any, nobody does.
bool FallsShort(const LoginData& player, const Clan& clan) {
    // Filter text that does not parse counts as the default filters.
    const ClanJoinFilters filters = ParseRecord<ClanJoinFilters>(clan.joinFilters).value_or(ClanJoinFilters{});
    const std::pair<int, int> values[] = {{filters.GameCount, player.Win + player.Loose},
                                          {filters.PlayTime, player.PlayTime},
                                          {filters.NazerTime, player.PlayTimeGod}};
    const auto isOn = [](const auto& value) { return value.first > 0; };
    // One filter that is met is enough. With GameCount 100, PlayTime 0 and NazerTime 50, a player
    // with 80 games and a PlayTimeGod of 60 gets through: the second filter is off and the third
    // is met. Without the any_of test, a clan with no filter on would turn everybody away.
    return std::ranges::any_of(values, isOn) &&
           std::ranges::none_of(values, [&](const auto& value) { return isOn(value) && value.second >= value.first; });
}

int JoinTypeFrom(int number) {
    // A number outside the three types is pulled to the nearest one: -1 becomes Open (0), and 7
    // becomes ByRequest (2).
    return std::clamp(number, int(ClanEntry::Open), int(ClanEntry::ByRequest));
}

bool HasApprovedName(const ClanEntry& entry) {
    // A name without a time counts as approved. Any other waits: 59 seconds after it was chosen it
    // is still pending, and at 60 it is approved.
    return !entry.namedAt || entry.namedAt->secsTo(Time::UtcNow()) >= SecondsToApproveName;
}

bool MayRead(const LoginData& player, const ClanEntry* entry) {
    // Takes null, so callers can hand over the result of Find unchecked. Asking to join does not
    // yet give the right to read.
    return entry && (entry->HasMember(player.ID) || IsStaff(player));
}

/// What the player chooses; the rest is the server's.
void TakeForm(Clan& clan, const Clan& form) {
    // Only these fields are copied. The id, capacity, members and score that a form may carry are
    // ignored, so a field added here becomes one that clients can set.
    for (QString Clan::* text : {&Clan::name, &Clan::slogan, &Clan::adminMessage, &Clan::rules, &Clan::socials,
                                 &Clan::joinFilters, &Clan::bg, &Clan::avatar, &Clan::color})
        clan.*text = form.*text;
    clan.activeJoinRequest = JoinTypeFrom(form.activeJoinRequest);
}

} // namespace

ClanHall::ClanHall(Services& services)
    : m_services(services), m_server(services.Https()), m_accounts(services.Accounts()) {
    services.State().Keep("clans", m_state);
    // The samples go in only while no entry has the ready clan's id, so they are not doubled, and
    // they stand before any entries already there.
    if (!Find(ReadyClanId)) {
        m_state.entries = SampleClans(m_accounts.Ready().profile, m_state.lastId) + m_state.entries;
        m_accounts.Ready().profile.ClanId = ReadyClanId;
    }
    const auto& games = services.Get<GameServers>();
    m_chat = services.OnKeptPort("clanChat", [&](quint16 port) {
        // The clan is looked up at every question. A pointer kept from here would dangle once the
        // list grew and moved its entries.
        const auto mayRead = [this](const LoginData& reader, int clanId) { return MayRead(reader, Find(clanId)); };
        return std::make_unique<ClanChat>(games, mayRead, port);
    });
    // This has to wait until the chat server exists, because the port is read from it.
    services.clientSettings["clanChat"] = ToJson(ClanChatSettings{FrameServer::Address, m_chat->Port()});
    ServeClanChanges();
    ServeMemberChanges();
    ServeBoard();
    ServeLists();
    connect(&games, &GameServers::seating, this, [this](const Account& account, RoomUser& user) {
        if (const ClanEntry* entry = Find(account.profile.ClanId)) {
            // While a new name is pending, the player sits down with an empty clan name, but
            // already with the clan's colour and code.
            user.GroupName = HasApprovedName(*entry) ? entry->clan.name : QString();
            user.GroupColor = entry->clan.color;
            user.GroupCode = entry->clan.id;
        }
    });
}

void ClanHall::ServeClanChanges() {
    Post(m_server, "AddClan", ForSender([this](Account& sender, const Request& request) {
             return FoundClan(sender, BodyOf<Clan>(request).value_or(Clan{}));
         }));
    Post(m_server, "EditClan", ForSender([this](Account& sender, const Request& request) {
             return EditClan(sender, BodyOf<Clan>(request).value_or(Clan{}));
         }));
    Post(m_server, "UpdateClanJoinRequestStatus", ForSender([this](Account& sender, const Request& request) -> int {
             ClanEntry* entry = Find(request.Number("clanId"));
             if (!entry || !MayManage(sender.profile, *entry))
                 return NotAllowed;
             // Without a newStatus the clan becomes open.
             entry->clan.activeJoinRequest = JoinTypeFrom(request.Number("newStatus").value_or(ClanEntry::Open));
             return Accepted;
         }));
}

// Every check stands before the first change, so a refusal leaves neither a clan nor a charge
// behind. The founder's ClanId is not set here; ForSender derives it afterwards from the new
// member row.
int ClanHall::FoundClan(Account& founder, const Clan& wanted) {
    const BaseInfo& prices = m_services.baseInfo;
    // ClanOf also finds requests, so a player who waits for an answer from some clan cannot found
    // one.
    if (ClanOf(founder.profile.ID))
        return InAnotherClan;
    if (wanted.name.size() < ShortestName)
        return NameTooShort;
    if (!IsNameFree(wanted))
        return NameTaken;
    // Avatars "1" and "2" and background "1" cost nothing extra. A founder with avatar "5" and
    // background "1" pays GemCreateClan + GemClanAvatar.
    const bool isAvatarFree = wanted.avatar == "1" || wanted.avatar == "2";
    const int price = prices.GemCreateClan + (isAvatarFree ? 0 : prices.GemClanAvatar) +
                      (wanted.bg == "1" ? 0 : prices.GemClanBanner);
    if (founder.profile.Gem < price)
        return TooFewGems;

    ClanEntry entry;
    TakeForm(entry.clan, wanted);
    // The id must be set before AddMember, which copies it into the founder's row.
    entry.clan.id = entry.clan.Code = NextId();
    entry.clan.createDate = Time::UtcNow();
    entry.clan.totalCount = Capacity;
    entry.namedAt = Time::UtcNow();
    AddMember(entry, founder.profile, ClanEntry::Creator, true);
    m_state.entries.append(entry);
    founder.profile.Gem -= price;
    // SyncVersion goes up here whenever gems or the account type change. Another change of that
    // kind has to raise it as well.
    ++founder.profile.SyncVersion;
    return Accepted;
}

int ClanHall::EditClan(Account& editor, const Clan& wanted) {
    const BaseInfo& prices = m_services.baseInfo;
    ClanEntry* entry = Find(wanted.id);
    if (!entry || !MayManage(editor.profile, *entry))
        return NoSuchClan;
    if (wanted.name.size() < ShortestName)
        return NameTooShort;
    if (!IsNameFree(wanted))
        return NewNameTaken;
    Clan& clan = entry->clan;
    // Only a picture that differs from the present one is paid for, out of the editor's own gems;
    // changed texts are free. This and the name comparison below must come before TakeForm, which
    // overwrites the old values.
    const int price =
        (wanted.avatar == clan.avatar ? 0 : prices.GemClanAvatar) + (wanted.bg == clan.bg ? 0 : prices.GemClanBanner);
    if (editor.profile.Gem < price)
        return TooFewGems;
    // A new name starts the wait for approval again, while an edit that keeps the name keeps its
    // time.
    if (wanted.name != clan.name)
        entry->namedAt = Time::UtcNow();
    TakeForm(clan, wanted);
    editor.profile.Gem -= price;
    ++editor.profile.SyncVersion;
    return Accepted;
}

void ClanHall::ServeMemberChanges() {
    Post(m_server, "AddMemberToClan", ForSender([this](Account& sender, const Request& request) {
             return Join(sender, Find(BodyOf<tblClansMembers>(request).value_or(tblClansMembers{}).clanID));
         }));
    Get(m_server, "RemoveMemberFromClan",
        ForSender([this](Account& sender, const Request& request) { return Remove(sender, request); }));
    Post(m_server, "UpdateMemberStatus",
         ForSender([this](Account& sender, const Request& request) { return AnswerRequest(sender, request); }));
    Post(m_server, "ChangeUserType",
         ForSender([this](Account& sender, const Request& request) { return ChangeRank(sender, request); }));
}

int ClanHall::Join(const Account& player, ClanEntry* entry) {
    if (!entry)
        return NoSuchClan;
    // A pending request counts too, even one to this same clan, so no second row is added for the
    // player.
    if (ClanOf(player.profile.ID))
        return HasClan;
    const int joinType = entry->clan.activeJoinRequest;
    if (joinType == ClanEntry::Closed)
        return IsClosed;
    // Only those who have joined take up places. With a totalCount of 60, the sixtieth member
    // still gets in and the next player is refused, however many requests are waiting.
    if (entry->Rows(true).size() >= entry->clan.totalCount)
        return IsFull;
    // The filters apply to requests only; an open clan takes players without looking at their
    // figures.
    if (joinType == ClanEntry::ByRequest && FallsShort(player.profile, entry->clan))
        return Failed;
    AddMember(*entry, player.profile, ClanEntry::Ordinary, joinType != ClanEntry::ByRequest);
    return Accepted;
}

int ClanHall::AnswerRequest(const Account& sender, const Request& request) {
    ClanEntry* entry = Find(request.Number("clanId"));
    if (!entry || !MayManage(sender.profile, *entry))
        return NotAllowed;
    const int userId = request.Number("userId").value_or(0);
    tblClansMembers* row = entry->RowOf(userId);
    if (!row || row->joinedRequested == ClanEntry::Joined)
        return NoSuchMember;
    // Anything but 1 turns the request down, a missing newStatus included.
    if (request.Number("newStatus") != ClanEntry::Joined) {
        // The row lies in the list's own buffer, so its distance from constData is its index. A
        // non-const begin could detach a shared list and move that buffer, which would make the
        // distance meaningless.
        entry->clan.ClansMembers.removeAt(row - entry->clan.ClansMembers.constData());
        return Accepted;
    }
    // The places are counted again, because the clan may have filled up since the request was
    // made. If it has, the request stays and can be accepted later.
    if (entry->Rows(true).size() >= entry->clan.totalCount)
        return Failed;
    row->joinedRequested = ClanEntry::Joined;
    row->joinDate = Time::UtcNow();
    ++entry->revision;
    return Accepted;
}

int ClanHall::Remove(const Account& sender, const Request& request) {
    ClanEntry* entry = Find(request.Number("clanId"));
    if (!entry)
        return Failed;
    const int userId = request.Number("userId").value_or(0);
    const tblClansMembers* row = entry->RowOf(userId);
    if (!row)
        return NoSuchMember;
    const bool isOwn = userId == sender.profile.ID;
    // Players can take out their own row, which covers both leaving and withdrawing a request, but
    // a creator cannot leave. For anybody else's row the sender has to outrank its owner.
    if (isOwn ? row->userType == ClanEntry::Creator : !Outranks(sender.profile, *entry, *row))
        return NotAllowed;
    // Requests that are withdrawn or thrown out leave no event; only the departure of a real
    // member does.
    if (row->joinedRequested == ClanEntry::Joined) {
        Note(*entry, {.EventType = isOwn ? "MemberLeft" : "MemberRemoved",
                      .ActorUserId = sender.profile.ID,
                      .TargetUserId = isOwn ? std::nullopt : std::optional(userId)});
        TakeBackQuota(*entry, userId);
    }
    // This comes after the last use of the row, since removing it makes the pointer stale.
    entry->clan.ClansMembers.removeAt(row - entry->clan.ClansMembers.constData());
    ++entry->revision;
    return Accepted;
}

void ClanHall::TakeBackQuota(ClanEntry& entry, int userId) {
    // An empty VestsAtUtc never compares greater than a time, so an assignment without one is not
    // taken back, and neither is one whose time has come.
    const auto lent = std::ranges::find_if(entry.assignments, [userId](const VipAssignment& assignment) {
        return assignment.UserId == userId && assignment.State == VipAssignment::Temporary &&
               assignment.VestsAtUtc > Time::UtcNow();
    });
    if (lent == entry.assignments.end())
        return;
    lent->State = VipAssignment::TakenBack;
    // Only a player who is Special at this moment is set back; one who holds another account type
    // by now keeps it.
    if (Account* member = m_accounts.ById(userId); member && member->profile.AccType == AccessType::Special) {
        member->profile.AccType = AccessType::Ordinary;
        ++member->profile.SyncVersion;
    }
    const auto quota = std::ranges::find(entry.quotas, lent->QuotaUnitId, &VipQuota::Id);
    if (quota == entry.quotas.end())
        return;
    // With a limit of 3, the count goes 0, 1, 2, 3 over the first three returns, and the quota is
    // free again after each. At the fourth it already stands at 3, so the quota is removed and the
    // count stays.
    const bool isWornOut = quota->ReturnCount == MostReturns;
    quota->State = isWornOut ? VipQuota::Removed : VipQuota::Unused;
    quota->ReturnCount += !isWornOut;
    Note(entry, {.EventType = isWornOut ? "QuotaRetired" : "QuotaReturned", .TargetUserId = userId});
}

int ClanHall::ChangeRank(const Account& sender, const Request& request) {
    ClanEntry* entry = Find(request.Number("clanId"));
    tblClansMembers* row = entry ? entry->RowOf(request.Number("userId").value_or(0)) : nullptr;
    // A missing clan ends here as well, as a null row, so the entry can be dereferenced further
    // down.
    if (!row || row->joinedRequested != ClanEntry::Joined)
        return NoSuchMember;
    const int rank = request.Number("newUserType").value_or(0);
    // A missing newUserType becomes 0, which is Creator, and falls outside the range: nobody can
    // be made creator by this call. Outranks judges the rank that the member holds now, not the
    // new one.
    if (rank < ClanEntry::Leader || rank > ClanEntry::Ordinary || !Outranks(sender.profile, *entry, *row))
        return NotAllowed;
    row->userType = rank;
    ++entry->revision;
    return Accepted;
}

void ClanHall::ServeBoard() {
    Post(m_server, "AddMessage", ForSender([this](Account& sender, const Request& request) -> int {
             const ClanMessage message = BodyOf<ClanMessage>(request).value_or(ClanMessage{});
             ClanEntry* entry = Find(message.ClanID);
             const LoginData& writer = sender.profile;
             if (!MayRead(writer, entry))
                 return NotAllowed;
             // Only the clan id and the text come from the body. The name and avatar are those at
             // the time of writing, and FollowAccounts does not renew them later.
             entry->messages.prepend({.Id = NextId(),
                                      .ClanID = message.ClanID,
                                      .UserID = writer.ID,
                                      .MessageDate = Time::UtcNow(),
                                      .Message = message.Message,
                                      .DisplayName = writer.DisplayName,
                                      .Avatar = QString::number(writer.Avatar)});
             m_chat->TellAdded(entry->messages.first());
             // On success the answer is the id of the new message, not Accepted.
             return entry->messages.first().Id;
         }));
    Get(m_server, "DeleteMessage", ForSender([this](Account& sender, const Request& request) -> int {
            ClanEntry* entry = Find(request.Number("clanId"));
            const LoginData& reader = sender.profile;
            // Writers can delete their own messages; staff, and members from co-leader upwards,
            // can delete anybody's.
            const auto isMeant = [&](const ClanMessage& message) {
                return message.Id == request.Number("messageId") && (message.UserID == reader.ID || IsStaff(reader) ||
                                                                     entry->RankOf(reader.ID) <= ClanEntry::CoLeader);
            };
            // The null test must stay first, because isMeant dereferences the entry. Once
            // something has been removed, messageId must have held a matching value, so it can be
            // dereferenced below.
            if (!entry || entry->messages.removeIf(isMeant) == 0)
                return NotAllowed;
            m_chat->TellDeleted(entry->clan.id, *request.Number("messageId"));
            return Accepted;
        }));
    Get(m_server, "GetClanMessages", [this](const Request& request) {
        const Account* reader = m_accounts.ByToken(request.Value("TokenUser"));
        const ClanEntry* entry = Find(request.Number("clanId"));
        // An unknown token, an unknown clan and a clan closed to this reader all get the same 403.
        if (!reader || !MayRead(reader->profile, entry))
            return Response::Status(403);
        return RecordReply(PageAfter(entry->messages, &ClanMessage::Id, request.Number("lastMessageId")));
    });
}

void ClanHall::ServeLists() {
    const auto members = [this](bool joined, const QString& lastIdName) {
        // The handler outlives this function, so it has to hold its own copies of the flag and the
        // name; references would dangle by the first request.
        return [=, this](const Request& request) {
            if (!m_accounts.ByToken(request.Value("TokenUser")))
                return Response::Status(401);
            // Names are brought up to date before the rows are copied, or the reply would carry
            // the old ones.
            FollowAccounts();
            const ClanEntry* entry = Find(request.Number("clanId"));
            const QList<tblClansMembers> rows = entry ? entry->Rows(joined) : QList<tblClansMembers>();
            return RecordReply(PageAfter(rows, &tblClansMembers::Id, request.Number(lastIdName)));
        };
    };
    /// With the player's own row first.
    const auto clansOf = [this](int userId) {
        FollowAccounts();
        const ClanEntry* entry = ClanOf(userId);
        if (!entry)
            return RecordReply(QList<Clan>());
        Clan clan = RecordOf(*entry);
        // RecordOf gives only the first 20 members, so the player's own row may or may not be
        // among them. Taking it out and putting it in front leaves it there exactly once: a player
        // in 45th place gets 21 rows, one in 5th place gets 20. Somebody who only asks to join
        // gets the request's row in front.
        clan.ClansMembers.removeIf([userId](const tblClansMembers& row) { return row.userID == userId; });
        clan.ClansMembers.prepend(*entry->RowOf(userId));
        return RecordReply(QList{clan});
    };
    const auto all = [this] { return Clans([](const ClanEntry&) { return true; }); };

    Get(m_server, "GetClanMembers", members(true, "lastMemberId"));
    Get(m_server, "GetJoinRequests", members(false, "lastId"));
    Get(m_server, "GetClanAchievements", [this](const Request& request) {
        const ClanEntry* entry = Find(request.Number("clanId"));
        return RecordReply(PageAfter(entry ? entry->clan.ClansAchivements : QList<tblClansAchivements>(),
                                     &tblClansAchivements::id, request.Number("lastAchievementId")));
    });
    Get(m_server, "GetClanById", [this](const Request& request) {
        const ClanEntry* entry = Find(request.Number("clanId"));
        return entry ? RecordReply(RecordOf(*entry)) : Response::Text("null");
    });
    // These are the first fifty in the order in which the clans are kept.
    Get(m_server, "GetRandom50Clans", [all](const Request&) { return RecordReply(all().mid(0, ListLength)); });
    Get(m_server, "GetTopRankedClans", [all](const Request& request) {
        QList<Clan> clans = all();
        std::ranges::sort(clans, std::greater(), &Clan::score);
        // A count of 80 gives at most 50 clans, while a negative or missing count gives an empty
        // list. Clans with equal scores come in no fixed order.
        return RecordReply(clans.mid(0, std::clamp(request.Number("count").value_or(0), 0, ListLength)));
    });
    Get(m_server, "SearchClans", [this](const Request& request) {
        return RecordReply(Clans([&, id = request.Number("id")](const ClanEntry& entry) {
            // An id, when given, decides alone and the name is not looked at. Otherwise part of a
            // name is enough, in upper or lower case.
            return id ? entry.clan.id == id : entry.clan.name.contains(request.Value("name"), Qt::CaseInsensitive);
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
        Account* sender = m_accounts.ByToken(request.Value("TokenUser"));
        if (!sender)
            return Code(SignedOut);
        const int code = mutation(*sender, request);
        // All accounts are gone through, not just the sender's, because a change can put somebody
        // else in or out of a clan. ClanId is always derived from the member rows, so the single
        // changes need not set it.
        for (Account& account : m_accounts.All())
            account.profile.ClanId = ClanIdOf(account.profile.ID);
        m_accounts.Save();
        return Code(code);
    };
}

ClanEntry* ClanHall::Find(std::optional<int> clanId) {
    // An empty clanId equals no id and gives null, so a missing parameter needs no check of its
    // own. The pointer must not be kept past an insertion into the list.
    const auto found = std::ranges::find(m_state.entries, clanId, [](const ClanEntry& entry) { return entry.clan.id; });
    return found == m_state.entries.end() ? nullptr : &*found;
}

bool ClanHall::IsNameFree(const Clan& clan) const {
    return std::ranges::none_of(m_state.entries, [&](const ClanEntry& other) {
        // The clan with the same id is passed over, so that an edit can keep its name. Names are
        // compared exactly: "Wolves" and "wolves" can both exist.
        return other.clan.id != clan.id && other.clan.name == clan.name;
    });
}

const ClanEntry* ClanHall::ClanOf(int userId) const {
    const auto found =
        std::ranges::find_if(m_state.entries, [userId](const ClanEntry& entry) { return entry.RowOf(userId); });
    return found == m_state.entries.end() ? nullptr : &*found;
}

int ClanHall::ClanIdOf(int userId) const {
    const ClanEntry* entry = ClanOf(userId);
    // ClanOf also finds a clan that the player only asks to join; HasMember sorts that case out,
    // so it gives -1.
    return entry && entry->HasMember(userId) ? entry->clan.id : -1;
}

// Needs an entry whose clan id is already set. A new row goes in front, which keeps the list
// newest first, and a request gets no joinDate until it is accepted.
void ClanHall::AddMember(ClanEntry& entry, const LoginData& player, int rank, bool joined) {
    const QDateTime now = Time::UtcNow();
    entry.clan.ClansMembers.prepend({.Id = NextId(),
                                     .clanID = entry.clan.id,
                                     .userID = player.ID,
                                     .userType = rank,
                                     .joinedRequested = joined ? ClanEntry::Joined : 0,
                                     .CanCreateRoom = rank <= ClanEntry::Leader,
                                     .DisplayName = player.DisplayName,
                                     .username = player.Username,
                                     .avatar = QString::number(player.Avatar),
                                     .requestDate = now,
                                     .joinDate = joined ? std::optional(now) : std::nullopt});
    ++entry.revision;
}

void ClanHall::FollowAccounts() {
    for (ClanEntry& entry : m_state.entries) {
        for (tblClansMembers& member : entry.clan.ClansMembers) {
            // Members without an account keep the name and avatar stored in their row.
            if (const Account* account = m_accounts.ById(member.userID)) {
                member.DisplayName = account->profile.DisplayName;
                member.avatar = QString::number(account->profile.Avatar);
            }
        }
    }
}

void ClanHall::Note(ClanEntry& entry, ClanEvent event) {
    // The id and the time are stamped here, over anything that the caller has put in them.
    event.Id = NextId();
    event.CreatedAtUtc = Time::UtcNow();
    entry.events.append(event);
}

Clan ClanHall::RecordOf(const ClanEntry& entry) {
    const QList<tblClansMembers> members = entry.Rows(true);
    Clan clan = entry.clan;
    clan.state = HasApprovedName(entry);
    // Counted before the list is cut: a clan of 45 gives a memberCount of 45 with 20 rows.
    // Requests are neither counted nor sent. All this changes a copy, and the entry keeps its full
    // list.
    clan.memberCount = int(members.size());
    clan.ClansMembers = members.mid(0, PageSize);
    return clan;
}

QList<Clan> ClanHall::Clans(const std::function<bool(const ClanEntry&)>& matches) const {
    QList<Clan> clans;
    for (const ClanEntry& entry : m_state.entries) {
        if (matches(entry))
            clans.append(RecordOf(entry));
    }
    return clans;
}

} // namespace Dravelin::Local
