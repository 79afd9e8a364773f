/*
 * Answers the calls about players' profiles, badges and past games, the room names an account
 * owns, and the games now running. Players are looked up among the accounts first; failing that,
 * an id may belong to a made-up rival and a username to a simulated member of a room. These
 * lookups return copies, so handlers that change something take an `Account*` from the store
 * instead and save it. Long lists are cut by `PageAfter`, where the client passes the last id it
 * has. `RunningGames` keeps its start times in `m_gameStarts` between calls.
 */
#include "localserver/backend/Backend.h"

#include "core/Time.h"
#include "localserver/backend/SampleData.h"
#include "localserver/https/Replies.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {

namespace {

constexpr int MaxRoomNames = 3;
/// Nobody reviews names here, so a new one is approved at once.
constexpr int Approved = 1;

// Goes through JSON so that fields with equal names carry over by themselves. A field whose name
// differs between the two records must be set by hand below, or it keeps its default.
profileUser PublicProfile(const Account& account) {
    const LoginData& own = account.profile;
    // Most counters have the same name in both records.
    profileUser profile = FromJson<profileUser>(ToJson(own));
    profile.ProfileContractVersion = 2;
    profile.FrameId = account.Appearance().FrameId;
    profile.AvatarID = own.Avatar;
    profile.PlayerType = own.AccType;
    profile.RefralCode = own.ID;
    return profile;
}

// Badges are rebuilt from the win counter on every call, so paging relies on their ids being the
// same each time. No player gives an empty page.
QList<UserAchivement> BadgePage(const std::optional<Account>& account, std::optional<int> lastId) {
    return account ? PageAfter(SampleData::Badges(*account), &UserAchivement::Id, lastId) : QList<UserAchivement>();
}

Response ProfileWithBadges(const std::optional<Account>& account) {
    return account ? RecordReply(UserProfileAchivement{PublicProfile(*account), BadgePage(account, {})})
                   : Response::Text("null");
}

// Looks through the names of every account, the asking one included, so renaming an entry to the
// name it already has counts as taken.
bool IsRoomNameTaken(AccountStore& accounts, const QString& name) {
    return std::ranges::any_of(accounts.All(), [&](const Account& account) {
        return std::ranges::count(account.roomNames, name, &RoomName::name) > 0;
    });
}

// Ids are unique across accounts, not just within one. With 4 as the highest id anywhere the next
// is 5, and the first ever is 1, which leaves 0 free to mean a missing id.
int NextRoomNameId(AccountStore& accounts) {
    int last = 0;
    for (const Account& account : accounts.All())
        for (const RoomName& name : account.roomNames)
            last = std::max(last, name.id);
    return last + 1;
}

} // namespace

std::optional<Account> Backend::PlayerById(int id) const {
    const Account* account = m_accounts.ById(id);
    return account ? *account : SampleData::Rival(id);
}

// An account wins over a room member of the same username. A simulated member has no account, so
// its counters are borrowed from a rival through `Guest`.
std::optional<Account> Backend::PlayerByUsername(const QString& username) const {
    if (const Account* account = m_accounts.ByUsername(username))
        return *account;
    for (Room* room : m_games.Rooms()) {
        if (const Room::Member* member = room->MemberNamed(username))
            return SampleData::Guest(member->user);
    }
    return std::nullopt;
}

void Backend::ServeProfiles() {
    Get(m_server, "GetProfileByUsername", [this](const Request& request) {
        const std::optional<Account> account = PlayerByUsername(request.Value("username"));
        return account ? RecordReply(PublicProfile(*account)) : Response::Text("null");
    });
    Get(m_server, "GetProfileAchivementByUsername",
        [this](const Request& request) { return ProfileWithBadges(PlayerByUsername(request.Value("username"))); });
    Get(m_server, "GetProfileAchivementByID", [this](const Request& request) {
        // The token is checked before the id, so a caller without an account gets 401 whether or
        // not the player exists. A missing id becomes 0.
        if (!m_accounts.ByToken(request.Value("TokenUser")))
            return Response::Status(401);
        return ProfileWithBadges(PlayerById(request.Number("id").value_or(0)));
    });
    Get(m_server, "GetUserAchievements", [this](const Request& request) {
        return RecordReply(BadgePage(PlayerByUsername(request.Value("username")), request.Number("lastAchievementId")));
    });
    Get(m_server, "GetUserAchievementsById", [this](const Request& request) {
        // The token comes from a header here, while the similar calls above read it from the
        // query.
        if (!m_accounts.ByToken(request.Header("TokenUser")))
            return Response::Status(401);
        const int id = request.Number("targetUserId").value_or(0);
        const QList<UserAchivement> page = BadgePage(PlayerById(id), request.Number("lastAchievementId"));
        // Asks for the page after this one to learn whether there is more. The emptiness check
        // must come first, since `last()` needs a row.
        const bool hasMore = !page.isEmpty() && !BadgePage(PlayerById(id), page.last().Id).isEmpty();
        return Response::FromJson({{"targetUserId", id},
                                   {"items", ToJson(page)},
                                   {"hasMore", hasMore},
                                   {"nextLastAchievementId", hasMore ? Json(page.last().Id) : Json()}});
    });
    Get(m_server, "GetUserArchivedGames", [this](const Request& request) {
        if (!m_accounts.ByToken(request.Value("TokenUser")))
            return Response::Status(401);
        // Looks among the accounts alone, so a rival's id, like an unknown one, gives an empty
        // account and thus an empty history.
        const Account* account = m_accounts.ById(request.Number("userId").value_or(0));
        return RecordReply(PageAfter(SampleData::History(account ? *account : Account{}), &UserGameHistory::Id,
                                     request.Number("lastGameId")));
    });
    Get(m_server, "GetLeaderBord",
        [this](const Request&) { return QuotedBase64(SampleData::Leaderboard(m_accounts.All())); });
    Get(m_server, "AddReport", [this](const Request& request) {
        const Report report{request.Value("usernameSender"), request.Value("usernameTarget"),
                            request.Number("msg").value_or(0)};
        // The sender must prove who they are, but the target need only be named; it is not looked
        // up.
        if (!m_accounts.Authenticate(report.sender, request.Value("TokenUser")) || report.target.isEmpty())
            return Marker(false);
        reports.append(report);
        return Marker(true);
    });
}

void Backend::ServeRoomNames() {
    Get(m_server, "SelectRoomNameByUsername", [this](const Request& request) {
        const Account* account = Sender(request);
        return RecordReply(account ? account->roomNames : QList<RoomName>());
    });
    Get(m_server, "AddRoomName", [this](const Request& request) {
        Account* account = Sender(request);
        const QString name = request.Value("roomName").trimmed();
        // The checks run in a fixed order and the first that fails decides the code: -2 no
        // account, -3 three names already, -4 a blank name, -5 a name in use. An account with
        // three names gets -3 even for a blank one.
        if (!account)
            return Code(-2);
        if (account->roomNames.size() >= MaxRoomNames)
            return Code(-3);
        if (name.isEmpty())
            return Code(-4);
        if (IsRoomNameTaken(m_accounts, name))
            return Code(-5);
        account->roomNames.append({.id = NextRoomNameId(m_accounts), .name = name, .state = Approved});
        m_accounts.Save();
        return Code(1);
    });
    Get(m_server, "UpdateRoomName", [this](const Request& request) {
        Account* account = m_accounts.ByToken(request.Value("TokenUser"));
        const QString name = request.Value("NewName").trimmed();
        if (!account || name.isEmpty() || IsRoomNameTaken(m_accounts, name))
            return Marker(false);
        // The search stays within the caller's own names, so the id of another account's room name
        // is refused. A missing id becomes 0, which no entry has.
        const auto entry = std::ranges::find(account->roomNames, request.Number("id").value_or(0), &RoomName::id);
        if (entry == account->roomNames.end())
            return Marker(false);
        entry->name = name;
        return Changed(*account);
    });
}

void Backend::ServeGames() {
    GetAnonymous(m_server, "GetServers", [this](const Request&) {
        return QuotedBase64(SampleData::Servers(quint16(m_games.LobbyServer().Port()), int(m_games.Rooms().size())));
    });
    GetAnonymous(m_server, "SelectRunnedGames", [this](const Request&) { return RecordReply(RunningGames()); });
    GetAnonymous(m_server, "IsRunnedGamesActive", [this](const Request& request) {
        // An unknown guid finds no room and counts as not running, the same as a room still
        // waiting to play.
        const Room* room = m_games.FindRoom(QUuid::fromString(request.Value("Guid")));
        return Code(room && room->CurrentPhase() == Phase::Game);
    });
}

QList<RunnedGame> Backend::RunningGames() {
    // Takes the old start times out and leaves the member empty. The loop puts back those of rooms
    // still in play, so finished games are forgotten without a separate clean-up.
    const QHash<QUuid, QDateTime> known = std::exchange(m_gameStarts, {});
    QList<RunnedGame> games;
    for (const Room* running : m_games.Rooms()) {
        const RoomDefenation room = running->Record();
        if (room.phase != Phase::Game)
            continue;
        // The start is when a call first saw the room in play, not when play began. A game first
        // listed at 18:00 still says 18:00 at 18:10; if a call in between finds it in another
        // phase, its time is dropped and a later game there starts afresh.
        const QDateTime start = m_gameStarts[room.roomIdentity] = known.value(room.roomIdentity, Time::UtcNow());
        // The '^' must be joined to the room's text before encryption, as it is part of what the
        // client decrypts.
        games.append({.Id = room.id,
                      .name = room.displayName.isEmpty() ? room.name : room.displayName,
                      .guid = room.roomIdentity.toString(QUuid::WithoutBraces),
                      .senario = room.SenarioIndex,
                      .gameType = int(room.gameType),
                      .ServerId = 1,
                      .dateStart = start,
                      .roomDefenation = m_cipher.EncryptToString(room.ToText() + '^')});
    }
    return games;
}

} // namespace Dravelin::Local
