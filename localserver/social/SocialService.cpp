/*
 * Keeps friendships, follows, requests and blocks as lists of directed links, and serves them over
 * HTTP. Reading goes through ListOf and PageOf, with AccessTo in front when the list belongs to
 * another player. Changes mostly pass one wrapper, which refuses them while the service is busy,
 * saves, and answers with a bare code. Befriend and EndFriendship are the ways to change a
 * friendship that also emit friendshipChanged, which the chat listens to.
 */
#include "localserver/social/SocialService.h"

#include "core/Time.h"
#include "localserver/backend/Backend.h"

namespace Dravelin::Local {

namespace {

// Sent to the client as numbers: 1 for done, 0 for nothing to do, negative for refused. Remove
// returns the first two, so its result can be passed on as the answer.
enum Outcome {
    Nothing = 0,
    Accepted = 1,
    Unavailable = -1,
    Blocked = -2,
    AlreadyFriends = -3,
    AlreadyAsked = -4,
    Private = -10,
    Busy = -98
};

Response Envelope(int code, const Json& data = {}) {
    return Response::FromJson({{"code", code}, {"data", data}});
}

} // namespace

SocialService::SocialService(Services& services) : m_accounts(services.Accounts()), m_backend(services.Get<Backend>()) {
    services.State().Keep("social", m_state);
    // Add raises lastId before its first use, so 0 means that no link was ever made. A state whose
    // links have all been removed since is not filled again.
    if (m_state.lastId == 0)
        MakeUpLinks();
    ServeLists(services);
    ServeChanges(services);
}

void SocialService::MakeUpLinks() {
    constexpr int rivals = 100;
    const int player = m_accounts.Ready().profile.ID;
    // The remainder closes the made-up players into a ring: number 102 gives 900002. Each is
    // therefore friends with the one before and the one after, and follows the third one on.
    const auto rival = [](int number) { return 900'000 + number % rivals; };
    for (int number = 0; number < rivals; ++number) {
        Add(m_state.friendships, rival(number), rival(number + 1));
        Add(m_state.follows, rival(number), rival(number + 3));
    }
    // The friends are 900000 to 900044, which include both that SimulatedFriends writes for. At
    // the default page size of 20 they fill three pages: 20, 20 and 5.
    for (int number = 0; number < 45; ++number)
        Add(m_state.friendships, rival(number), player);
    // Followers are 900020 to 900044, who are friends as well. The player follows 900060 to
    // 900084, who are not.
    for (int number = 20; number < 45; ++number) {
        Add(m_state.follows, rival(number), player);
        Add(m_state.follows, player, rival(number + 40));
    }
    // Those who ask, 900070 to 900075, are not yet friends, so accepting them makes a new
    // friendship.
    for (int number = 70; number < 76; ++number)
        Add(m_state.requests, rival(number), player);
    m_state.privacy[ReservedPlayer] = {false, false, false};
    // Neither this player nor the reserved one is among the player's links made above, so the
    // block contradicts no friendship or follow.
    Add(m_state.blocks, SulkingPlayer, player);
}

void SocialService::ServeLists(Services& services) {
    const auto serve = [&](const QString& path, auto answer) {
        services.Serve("GET", "Social/" + path, [answer](const Account& reader, const Request& request) {
            return answer(reader.profile.ID, request);
        });
    };
    // The reader's own lists, which need no check and go out as a bare page.
    for (const QString& list : QStringList{"Friends", "Followers", "Following", "PendingRequests"})
        serve(list + "More", [=, this](int reader, const Request& request) {
            return Response::FromJson(PageOf(list, reader, request));
        });
    // Lists of a named player, wrapped in an envelope so that a refusal can carry its code.
    // Pending requests are left out, so they can be read only by the one who was asked.
    for (const QString& list : QStringList{"Friends", "Followers", "Following"})
        serve(list + "OfUserMore", [=, this](int reader, const Request& request) {
            const int player = request.Number("targetUserId").value_or(0);
            const int code = AccessTo(list, player, reader);
            return code == Accepted ? Envelope(code, PageOf(list, player, request)) : Envelope(code);
        });
    serve("Counts", [this](int, const Request& request) {
        const int player = request.Number("targetUserId").value_or(0);
        return Response::FromJson({{"targetUserId", player},
                                   {"friendCount", ListOf("Friends", player).size()},
                                   {"followerCount", ListOf("Followers", player).size()},
                                   {"followingCount", ListOf("Following", player).size()}});
    });
    serve("Relationship", [this](int reader, const Request& request) {
        const int player = request.Number("targetUserId").value_or(0);
        // SendFriendRequest lets no second request arise between the same two, in either
        // direction, so one lookup is enough. Its ends then tell who asked.
        const Link* asked = FindBetween(m_state.requests, reader, player);
        return Response::FromJson({{"targetUserId", player},
                                   {"isFollowing", Find(m_state.follows, reader, player) != nullptr},
                                   {"isFollowedBy", Find(m_state.follows, player, reader) != nullptr},
                                   {"isFriend", FindBetween(m_state.friendships, reader, player) != nullptr},
                                   {"isBlocked", Find(m_state.blocks, reader, player) != nullptr},
                                   {"isBlockedBy", Find(m_state.blocks, player, reader) != nullptr},
                                   {"hasSentFriendRequest", asked && asked->from == reader},
                                   {"hasReceivedFriendRequest", asked && asked->to == reader},
                                   {"friendRequestId", asked ? Json(asked->id) : Json()}});
    });
    serve("Privacy",
          [this](int reader, const Request&) { return Envelope(Accepted, ToJson(m_state.privacy.value(reader))); });
}

void SocialService::ServeChanges(Services& services) {
    const auto serve = [&](const QString& path, Change change) {
        services.Serve("POST", "Social/" + path, [this, change](const Account& sender, const Request& request) {
            // The other player may come under either name. With neither, the target is 0, as for
            // answers to requests, which go by request id instead.
            const int target = request.Number("targetUserId").value_or(request.Number("friendUserId").value_or(0));
            const int code = isBusy ? Busy : change(sender.profile.ID, target, request);
            m_accounts.Save();
            return Response::Text(QString::number(code));
        });
    };
    /// What begins something between two players needs both of them, and no block.
    const auto approach = [this](Change change) {
        // Runs these checks before the change itself, so Follow and SendFriendRequest can rely on
        // two different, existing players. The player is looked up before the block, and AreApart
        // finds a block by either side.
        return [this, change](int sender, int target, const Request& request) -> int {
            if (target == sender || !m_backend.PlayerById(target))
                return Unavailable;
            return AreApart(sender, target) ? int(Blocked) : change(sender, target, request);
        };
    };
    serve("Follow", approach([this](int sender, int target, const Request&) -> int {
              // A second link would show the same player twice in the lists and counts.
              if (Find(m_state.follows, sender, target))
                  return Nothing;
              Add(m_state.follows, sender, target);
              return Accepted;
          }));
    serve("SendFriendRequest", approach([this](int sender, int target, const Request&) -> int {
              if (FindBetween(m_state.friendships, sender, target))
                  return AlreadyFriends;
              // When the other side has asked already, the sender is told so instead of making a
              // crossing request; the existing one can be answered. Asking again oneself changes
              // nothing.
              if (Find(m_state.requests, target, sender))
                  return AlreadyAsked;
              if (Find(m_state.requests, sender, target))
                  return Nothing;
              Add(m_state.requests, sender, target);
              return Accepted;
          }));
    serve("Unfollow", [this](int sender, int target, const Request&) {
        return Remove(m_state.follows, Find(m_state.follows, sender, target));
    });
    serve("RemoveFollower", [this](int sender, int target, const Request&) {
        // The same list as for Unfollow with the ends swapped: here the target is the one who
        // follows.
        return Remove(m_state.follows, Find(m_state.follows, target, sender));
    });
    serve("RemoveFriend", [this](int sender, int target, const Request&) {
        return EndFriendship(sender, target) ? Accepted : Nothing;
    });
    serve("RespondFriendRequest", [this](int sender, int, const Request& request) { return Answer(sender, request); });

    // Stands outside the wrapper above because its answer is an envelope with the settings, not a
    // bare number. An unreadable body gets 400 even while busy.
    services.Serve("POST", "Social/Privacy", [this](const Account& sender, const Request& request) {
        const auto wanted = ParseRecord<Privacy>(QString::fromUtf8(request.body));
        if (!wanted)
            return Response::Status(400);
        if (isBusy)
            return Envelope(Busy);
        m_state.privacy[sender.profile.ID] = *wanted;
        m_accounts.Save();
        return Envelope(Accepted, ToJson(*wanted));
    });
}

void SocialService::Befriend(int one, int other) {
    // The link is stored before the signal, so a listener that calls AreFriends sees the new
    // state. EndFriendship keeps the same order.
    Add(m_state.friendships, one, other);
    emit friendshipChanged(one, other);
}

bool SocialService::EndFriendship(int one, int other) {
    const bool wereFriends = Remove(m_state.friendships, FindBetween(m_state.friendships, one, other));
    if (wereFriends)
        emit friendshipChanged(one, other);
    return wereFriends;
}

int SocialService::Answer(int sender, const Request& request) {
    enum { Accept = 1, Reject = 2, Cancel = 3 };
    const qint64 id = request.Value("requestId").toLongLong();
    const int answer = request.Number("actionType").value_or(0);
    const auto asked = std::ranges::find(m_state.requests, id, &Link::id);
    // Only the one who asked may cancel, and only the one who was asked may accept or reject. For
    // a request from 900070 to the ready account, 900070 may send 3, and the ready account 1 or 2.
    // An unknown id gets the same code as somebody else's request.
    if (asked == m_state.requests.end() || (answer == Cancel ? asked->from : asked->to) != sender)
        return Unavailable;
    // Befriend appends to friendships and not to requests, so the iterator still points at the
    // request that is removed next.
    if (answer == Accept)
        Befriend(asked->from, asked->to);
    return Remove(m_state.requests, &*asked);
}

int SocialService::AccessTo(const QString& list, int player, int reader) {
    // One's own lists stay readable whatever the privacy settings say.
    if (player == reader)
        return Accepted;
    if (!m_backend.PlayerById(player))
        return Unavailable;
    if (AreApart(player, reader))
        return Blocked;
    // A player who has never set anything gets a default Privacy, which shows all three lists.
    const Privacy shown = m_state.privacy.value(player);
    // The friends list needs more than the setting: the reader must also be a friend. The other
    // two lists need the setting alone.
    const bool isShown = list == "Friends" ? shown.showFriendsList && FindBetween(m_state.friendships, player, reader)
                         : list == "Followers" ? shown.showFollowersList
                                               : shown.showFollowingList;
    return isShown ? Accepted : Private;
}

QList<SocialService::Row> SocialService::ListOf(const QString& list, int player) const {
    QList<Row> rows;
    // The member pointers choose which end has to be the player and which end goes into the row,
    // so one loop serves all lists.
    const auto take = [&](const QList<Link>& links, int Link::* own, int Link::* other) {
        for (const Link& link : links)
            if (link.*own == player)
                rows.append({link.*other, link});
    };
    if (list == "Friends") {
        // A friendship is stored once, with the player at either end, so both directions are
        // gathered. The link from 900044 to the ready account is found by the second call for the
        // account and by the first for 900044.
        take(m_state.friendships, &Link::from, &Link::to);
        take(m_state.friendships, &Link::to, &Link::from);
    } else if (list == "Followers") {
        take(m_state.follows, &Link::to, &Link::from);
    } else if (list == "Following") {
        take(m_state.follows, &Link::from, &Link::to);
    } else {
        take(m_state.requests, &Link::to, &Link::from);
    }
    // Newest first. The id settles equal times, so the order is fixed, as paging needs.
    std::ranges::sort(rows, std::greater(), [](const Row& row) { return std::pair(row.link.since, row.link.id); });
    return rows;
}

Json SocialService::PageOf(const QString& list, int player, const Request& request) const {
    // The time and id of the last row that the client has. A negative id asks for the first page.
    const std::pair after(request.Value("lastCreatedAt"), request.Value("lastId").toLongLong());
    QList<Row> rows = ListOf(list, player);
    // Drops that row and all newer ones. Since the place is marked by a row and not by a count,
    // links added between two calls neither shift nor repeat the rows that follow.
    if (after.second >= 0)
        rows.removeIf([&](const Row& row) { return std::pair(row.link.since, row.link.id) >= after; });
    const QList<Row> page = rows.first(std::min<qsizetype>(rows.size(), request.Number("pageSize").value_or(20)));
    const bool hasMore = rows.size() > page.size();

    Json items = Json::array();
    for (const Row& row : page) {
        // A player who cannot be found still gets a row, with the blank profile of a default
        // Account, so page and cursor keep matching the links.
        const LoginData profile = m_backend.PlayerById(row.player).value_or(Account{}).profile;
        const QString avatar = QString::number(profile.Avatar);
        if (list == "PendingRequests")
            items.push_back({{"requestId", row.link.id},
                             {"requesterId", row.player},
                             {"requesterDisplayName", profile.DisplayName},
                             {"requesterAvatar", avatar},
                             {"sentAt", row.link.since}});
        else
            items.push_back({{"id", row.player}, {"displayName", profile.DisplayName}, {"avatar", avatar}});
    }
    // The cursor for the next call is the last row of this page, and null when nothing follows.
    // For an empty list hasMore is false, so page.last() is not called.
    return {{"items", items},
            {"hasMore", hasMore},
            {"nextLastId", hasMore ? Json(page.last().link.id) : Json()},
            {"nextLastCreatedAt", hasMore ? Json(page.last().link.since) : Json()}};
}

void SocialService::Add(QList<Link>& links, int from, int to) {
    // The clock gives three decimals and the id the other four: id 12 at .345 becomes .3450012Z.
    // The many links that MakeUpLinks adds within one millisecond thus get different texts that
    // rise with their ids.
    const qint64 id = ++m_state.lastId;
    const QString since =
        Time::UtcNow().toString("yyyy-MM-ddTHH:mm:ss.zzz") + QString("%1Z").arg(id % 10'000, 4, 10, QChar('0'));
    links.append({id, from, to, since});
}

// The pointer leads into the list itself and holds only until a link is added to it or removed.
// Null means that there is none in this direction.
SocialService::Link* SocialService::Find(QList<Link>& links, int from, int to) {
    const auto found =
        std::ranges::find_if(links, [&](const Link& link) { return link.from == from && link.to == to; });
    return found == links.end() ? nullptr : &*found;
}

SocialService::Link* SocialService::FindBetween(QList<Link>& links, int one, int other) {
    Link* const found = Find(links, one, other);
    return found ? found : Find(links, other, one);
}

// The position is worked out from the address, so the link has to point into this very list and
// not to a copy. Null is allowed, which lets callers pass the result of Find straight on.
int SocialService::Remove(QList<Link>& links, const Link* link) {
    if (!link)
        return Nothing;
    links.removeAt(link - links.constData());
    return Accepted;
}

} // namespace Dravelin::Local
