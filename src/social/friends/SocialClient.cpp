#include "social/friends/SocialClient.h"

#include "social/friends/SocialAnswers.h"

#include <QUrl>

namespace Dravelin::Social {

namespace {

constexpr ServiceCodes Codes{"Social request cancelled.", "Invalid social response."};

/// Empty for a list that there is not.
QString ListPath(int target, bool self, SocialList list, const std::optional<SocialCursor>& cursor) {
    static const std::array names{"PendingRequests", "Friends", "Followers", "Following"};
    if (target < 1 || (!self && list == SocialList::Requests))
        return {};
    QString path = QString("Social/") + names.at(size_t(list));
    path += self ? QString("More?") : QString("OfUserMore?targetUserId=%1&").arg(target);
    path += "lastId=" + QString::number(cursor ? cursor->Id : -1);
    if (cursor)
        path += "&lastCreatedAt=" + QUrl::toPercentEncoding(cursor->CreatedAt);
    return path + "&pageSize=" + QString::number(SocialClient::PageSize);
}

/// Empty without the id that the action needs.
QString ActionPath(SocialAction action, int target, qint64 requestId) {
    const auto towards = [&](const char* operation, const char* parameter = "targetUserId") {
        return target < 1 ? QString() : QString("Social/%1?%2=%3").arg(operation, parameter).arg(target);
    };
    const auto answering = [&](int answer) {
        return requestId < 1
                   ? QString()
                   : QString("Social/RespondFriendRequest?requestId=%1&actionType=%2").arg(requestId).arg(answer);
    };
    switch (action) {
    case SocialAction::Follow: return towards("Follow");
    case SocialAction::Unfollow: return towards("Unfollow");
    case SocialAction::SendFriendRequest: return towards("SendFriendRequest");
    case SocialAction::AcceptRequest: return answering(1);
    case SocialAction::RejectRequest: return answering(2);
    case SocialAction::CancelRequest: return answering(3);
    case SocialAction::RemoveFriend: return towards("RemoveFriend", "friendUserId");
    case SocialAction::RemoveFollower: return towards("RemoveFollower");
    }
    return {};
}

} // namespace

SocialClient::SocialClient(const UserBackend& backend) : m_backend(backend, Codes) {}

Task<ApiResult<SocialPage>> SocialClient::PageAsync(int target, bool self, SocialList list,
                                                    std::optional<SocialCursor> cursor, CancellationToken token) const {
    const QString path = ListPath(target, self, list, cursor);
    if (path.isEmpty())
        return RefuseCall<SocialPage>("Invalid list target.");
    return m_backend.Read(path, token,
                          [=](const QString& answer) { return SocialAnswers::ReadPage(answer, list, self, cursor); });
}

Task<ApiResult<SocialCounts>> SocialClient::CountsAsync(int target, CancellationToken token) const {
    if (target < 1)
        return RefuseCall<SocialCounts>("Invalid target.");
    return m_backend.Read(QString("Social/Counts?targetUserId=%1").arg(target), token,
                          [=](const QString& answer) { return SocialAnswers::ReadCounts(answer, target); });
}

Task<ApiResult<SocialRelationship>> SocialClient::RelationshipAsync(int target, CancellationToken token) const {
    if (target < 1)
        return RefuseCall<SocialRelationship>("Invalid target.");
    return m_backend.Read(QString("Social/Relationship?targetUserId=%1").arg(target), token,
                          [=](const QString& answer) { return SocialAnswers::ReadRelationship(answer, target); });
}

Task<ApiResult<SocialPrivacy>> SocialClient::PrivacyAsync(CancellationToken token) const {
    return m_backend.Read("Social/Privacy", token, SocialAnswers::ReadPrivacy);
}

Task<ApiResult<SocialPrivacy>> SocialClient::SavePrivacyAsync(SocialPrivacy value, CancellationToken token) const {
    return m_backend.Change("Social/Privacy", SocialAnswers::WritePrivacy(value), token, SocialAnswers::ReadPrivacy);
}

Task<ApiResult<int>> SocialClient::ActAsync(SocialAction action, int target, qint64 requestId,
                                            CancellationToken token) const {
    const QString path = ActionPath(action, target, requestId);
    if (path.isEmpty())
        return RefuseCall<int>("Invalid target or request ID.");
    return m_backend.Change(path, Json(), token, SocialAnswers::ReadOutcome);
}

} // namespace Dravelin::Social
