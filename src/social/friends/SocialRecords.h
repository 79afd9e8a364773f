#pragma once

#include <QList>
#include <QString>

#include <optional>

namespace Dravelin::Social {

enum class SocialList {
    /// Friend requests that the signed-in player has received; nobody else's can be read.
    Requests,
    Friends,
    Followers,
    Following,
};

enum class SocialAction {
    Follow,
    Unfollow,
    SendFriendRequest,
    AcceptRequest,
    RejectRequest,
    /// Withdraws a request that the signed-in player has sent.
    CancelRequest,
    RemoveFriend,
    RemoveFollower,
};

/// A player in one of the lists.
struct SocialUser {
    int Id = 0;
    /// A coloured name; may be empty.
    QString DisplayName;
    /// The id of the avatar, as a text.
    QString Avatar;
    /// Only in `Requests`.
    QString SentAt;
    qint64 RequestId = 0;

    /// The key by which a list holds the player once.
    qint64 Key() const { return RequestId ? RequestId : Id; }
};

/// Where a list goes on. The time returns to the server exactly as it came.
struct SocialCursor {
    qint64 Id = 0;
    QString CreatedAt;
};

struct SocialPage {
    static constexpr int Size = 20;

    QList<SocialUser> Items;
    /// None at the end of the list.
    std::optional<SocialCursor> Next;
};

struct SocialCounts {
    int Friends = 0;
    int Followers = 0;
    int Following = 0;
};

/// Which of a player's lists others may see.
struct SocialPrivacy {
    bool Friends = false;
    bool Followers = false;
    bool Following = false;
};

/// How the signed-in player stands to another one.
struct SocialRelationship {
    bool Following = false;
    bool FollowedBy = false;
    bool Friend = false;
    bool Blocked = false;
    bool BlockedBy = false;
    bool SentRequest = false;
    bool ReceivedRequest = false;
    /// Always there with one of the two requests.
    std::optional<qint64> RequestId;
};

/// Why the service refuses. Other codes have no meaning of their own.
enum class SocialCode {
    Unavailable = -1,
    Blocked = -2,
    AlreadyFriends = -3,
    AlreadyAsked = -4,
    Private = -10,
    Busy = -98,
};

} // namespace Dravelin::Social
