#include "social/friends/SocialAnswers.h"

#include "api/UserBackend.h"
#include "core/Contract.h"

#include <QRegularExpression>

namespace Dravelin::Social::SocialAnswers {

namespace {

constexpr Contract Answers{.maxLength = 512 * 1024, .maxDepth = 16};

/// A date as the service writes it. One from before the Gregorian calendar is a default that nobody has filled in.
struct Moment : DateText {
    std::string_view ProblemBefore(const Json& json) const {
        constexpr std::string_view first = "1753";
        const std::string_view problem = DateText::ProblemBefore(json);
        return problem.empty() && json.get_ref<const std::string&>() < first ? "is too early" : problem;
    }
};

struct UserRow : SocialUser {
    static void Fields(auto& self, auto&& field) {
        SocialUser& user = Detail::Writable(self);
        field("id", user.Id | AtLeast(1));
        field("displayName", user.DisplayName | Present() | OrDefault());
        field("avatar", user.Avatar | Present() | OrDefault());
    }
};

struct RequestRow : SocialUser {
    static void Fields(auto& self, auto&& field) {
        SocialUser& user = Detail::Writable(self);
        field("requestId", user.RequestId | AtLeast(1));
        field("requesterId", user.Id | AtLeast(1));
        field("requesterDisplayName", user.DisplayName | Present() | OrDefault());
        field("requesterAvatar", user.Avatar | Present() | OrDefault());
        field("sentAt", user.SentAt | Moment());
    }
};

template <class Row>
struct Page {
    QList<Row> items;
    bool hasMore = false;
    std::optional<qint64> nextLastId;
    std::optional<QString> nextLastCreatedAt;
    RECORD(items | UpTo(SocialPage::Size) | Distinct(&SocialUser::Key), hasMore, nextLastId | Present() | AtLeast(1),
           nextLastCreatedAt | Present() | Moment())

    std::string_view Contradiction() const {
        const bool leadsOn = hasMore && !items.isEmpty();
        return hasMore != leadsOn || nextLastId.has_value() != leadsOn || nextLastCreatedAt.has_value() != leadsOn
                   ? "does not lead to its next page"
                   : "";
    }
};

struct Counts {
    int targetUserId = 0;
    int friendCount = 0;
    int followerCount = 0;
    int followingCount = 0;
    RECORD(targetUserId, friendCount | AtLeast(0), followerCount | AtLeast(0), followingCount | AtLeast(0))
};

struct Relationship {
    int targetUserId = 0;
    SocialRelationship value;

    static void Fields(auto& self, auto&& field) {
        Relationship& own = Detail::Writable(self);
        field("targetUserId", own.targetUserId);
        field("isFollowing", own.value.Following);
        field("isFollowedBy", own.value.FollowedBy);
        field("isFriend", own.value.Friend);
        field("isBlocked", own.value.Blocked);
        field("isBlockedBy", own.value.BlockedBy);
        field("hasSentFriendRequest", own.value.SentRequest);
        field("hasReceivedFriendRequest", own.value.ReceivedRequest);
        field("friendRequestId", own.value.RequestId | Present() | AtLeast(1));
    }
    std::string_view Contradiction() const {
        return (value.SentRequest || value.ReceivedRequest) && !value.RequestId ? "does not name its request" : "";
    }
};

struct Privacy {
    bool showFriendsList = false;
    bool showFollowersList = false;
    bool showFollowingList = false;
    RECORD(showFriendsList, showFollowersList, showFollowingList)
};

ServiceFailure Refusal(int code) {
    return ServiceFailure({ApiErrorKind::Rejected, "Social request rejected.", 0, {}, {}, code});
}

/// What an envelope holds, unless its code refuses.
Json Open(const Json& envelope) {
    constexpr int accepted = 1;
    if (const int code = Answers.Member<int>(envelope, "code"); code != accepted)
        throw Refusal(code);
    return Answers.Member<Json>(envelope, "data");
}

/// Where a list stands there: by time, to the last decimal that the service writes, and then by id.
std::tuple<QDateTime, QString, qint64> PlaceOf(const SocialCursor& cursor) {
    static const QRegularExpression fraction(R"(\.(\d+))");
    const QString decimals = fraction.match(cursor.CreatedAt).captured(1).leftJustified(7, '0');
    const QString seconds = QString(cursor.CreatedAt).remove(fraction);
    return {FromJson<QDateTime>(seconds, Binding::Strict), decimals, cursor.Id};
}

template <class Row>
SocialPage ReadPageOf(const Json& json) {
    const auto page = Answers.ReadPart<Page<Row>>(json);
    SocialPage result{{page.items.begin(), page.items.end()}, {}};
    if (page.hasMore)
        result.Next = {*page.nextLastId, *page.nextLastCreatedAt};
    return result;
}

} // namespace

SocialPage ReadPage(const QString& text, SocialList list, bool self, const std::optional<SocialCursor>& previous) {
    const Json root = Answers.Parse(text);
    const Json content = self ? root : Open(root);
    const SocialPage page =
        list == SocialList::Requests ? ReadPageOf<RequestRow>(content) : ReadPageOf<UserRow>(content);
    Require(!page.Next || !previous || PlaceOf(*page.Next) < PlaceOf(*previous), "The list does not go on.");
    return page;
}

SocialCounts ReadCounts(const QString& text, int target) {
    const auto counts = Answers.Read<Counts>(text);
    Require(counts.targetUserId == target, "The counts are another user's.");
    return {counts.friendCount, counts.followerCount, counts.followingCount};
}

SocialRelationship ReadRelationship(const QString& text, int target) {
    const auto relationship = Answers.Read<Relationship>(text);
    Require(relationship.targetUserId == target, "The relationship is to another user.");
    return relationship.value;
}

SocialPrivacy ReadPrivacy(const QString& text) {
    const auto privacy = Answers.ReadPart<Privacy>(Open(Answers.Parse(text)));
    return {privacy.showFriendsList, privacy.showFollowersList, privacy.showFollowingList};
}

int ReadOutcome(const QString& text) {
    const int code = Answers.Read<int>(text);
    if (code != 0 && code != 1)
        throw Refusal(code);
    return code;
}

Json WritePrivacy(const SocialPrivacy& privacy) {
    return ToJson(Privacy{privacy.Friends, privacy.Followers, privacy.Following});
}

} // namespace Dravelin::Social::SocialAnswers
