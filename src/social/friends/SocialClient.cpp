#include "social/friends/SocialClient.h"

#include "api/FailedChange.h"
#include "core/Contract.h"
#include "social/friends/SocialAnswers.h"

#include <QUrl>

namespace Dravelin::Social {

namespace {

using Sending = std::function<Task<ApiResult<QString>>()>;

enum class Kind { Read, Change };

template <class T>
Task<ApiResult<T>> Call(QString userToken, CancellationToken token, Kind kind, Sending send,
                        std::function<T(const QString&)> read) {
    if (userToken.trimmed().isEmpty())
        co_return ApiError(ApiErrorKind::Auth, "Missing social account.");
    bool wasSent = false;
    const auto failure = [&](ApiErrorKind error, const char* message, std::exception_ptr exception = {}) {
        return ApiError(error, message, 0, exception, {}, {}, kind == Kind::Change && wasSent);
    };
    try {
        ThrowIfCancelled(token);
        wasSent = true;
        const ApiResult<QString> answer = co_await send();
        ThrowIfCancelled(token);
        if (answer.IsFailure())
            co_return kind == Kind::Change ? AsFailedChange(answer.Error()) : answer.Error();
        co_return ApiResult<T>::Ok(read(answer.Value()));
    } catch (const SocialAnswers::ServiceFailure& refusal) {
        co_return ApiError(ApiErrorKind::Rejected, refusal.what(), 0, {}, {}, refusal.Code);
    } catch (const OperationCancelled&) {
        co_return failure(ApiErrorKind::Cancelled, "Social request cancelled.");
    } catch (const std::exception&) {
        co_return failure(ApiErrorKind::Parse, "Invalid social response.", std::current_exception());
    }
}

QString ListPath(int target, bool self, SocialList list, const std::optional<SocialCursor>& cursor) {
    static const std::array names{"PendingRequests", "Friends", "Followers", "Following"};
    Require(target >= 1 && (self || list != SocialList::Requests), "Invalid list target.");
    QString path = QString("Social/") + names.at(size_t(list));
    path += self ? QString("More?") : QString("OfUserMore?targetUserId=%1&").arg(target);
    path += "lastId=" + QString::number(cursor ? cursor->Id : -1);
    if (cursor)
        path += "&lastCreatedAt=" + QUrl::toPercentEncoding(cursor->CreatedAt);
    return path + "&pageSize=" + QString::number(SocialClient::PageSize);
}

QString ActionPath(SocialAction action, int target, qint64 requestId) {
    const auto towards = [&](const char* operation, const char* parameter = "targetUserId") {
        Require(target >= 1, "Invalid target ID.");
        return QString("Social/%1?%2=%3").arg(operation, parameter).arg(target);
    };
    const auto answering = [&](int answer) {
        Require(requestId >= 1, "Invalid request ID.");
        return QString("Social/RespondFriendRequest?requestId=%1&actionType=%2").arg(requestId).arg(answer);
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
    throw std::invalid_argument("Unknown social action.");
}

} // namespace

SocialClient::SocialClient(std::shared_ptr<IUserTransport> transport) : m_transport(std::move(transport)) {
    if (!m_transport)
        throw std::invalid_argument("transport");
}

Task<ApiResult<SocialPage>> SocialClient::PageAsync(QString userToken, int target, bool self, SocialList list,
                                                    std::optional<SocialCursor> cursor, CancellationToken token) const {
    return Call<SocialPage>(
        userToken, token, Kind::Read,
        [=, transport = m_transport] {
            return transport->GetAsync(ListPath(target, self, list, cursor), userToken, token);
        },
        [=](const QString& answer) { return SocialAnswers::ReadPage(answer, list, self, cursor); });
}

Task<ApiResult<SocialCounts>> SocialClient::CountsAsync(QString userToken, int target, CancellationToken token) const {
    return Call<SocialCounts>(
        userToken, token, Kind::Read,
        [=, transport = m_transport] {
            Require(target >= 1, "Invalid target.");
            return transport->GetAsync(QString("Social/Counts?targetUserId=%1").arg(target), userToken, token);
        },
        [=](const QString& answer) { return SocialAnswers::ReadCounts(answer, target); });
}

Task<ApiResult<SocialRelationship>> SocialClient::RelationshipAsync(QString userToken, int target,
                                                                    CancellationToken token) const {
    return Call<SocialRelationship>(
        userToken, token, Kind::Read,
        [=, transport = m_transport] {
            Require(target >= 1, "Invalid target.");
            return transport->GetAsync(QString("Social/Relationship?targetUserId=%1").arg(target), userToken, token);
        },
        [=](const QString& answer) { return SocialAnswers::ReadRelationship(answer, target); });
}

Task<ApiResult<SocialPrivacy>> SocialClient::PrivacyAsync(QString userToken, CancellationToken token) const {
    return Call<SocialPrivacy>(
        userToken, token, Kind::Read,
        [=, transport = m_transport] { return transport->GetAsync("Social/Privacy", userToken, token); },
        SocialAnswers::ReadPrivacy);
}

Task<ApiResult<SocialPrivacy>> SocialClient::SavePrivacyAsync(QString userToken, SocialPrivacy value,
                                                              CancellationToken token) const {
    return Call<SocialPrivacy>(
        userToken, token, Kind::Change,
        [=, transport = m_transport] {
            return transport->PostAsync("Social/Privacy", SocialAnswers::WritePrivacy(value), userToken, token);
        },
        SocialAnswers::ReadPrivacy);
}

Task<ApiResult<int>> SocialClient::ActAsync(QString userToken, SocialAction action, int target, qint64 requestId,
                                            CancellationToken token) const {
    return Call<int>(
        userToken, token, Kind::Change,
        [=, transport = m_transport] {
            return transport->PostAsync(ActionPath(action, target, requestId), {}, userToken, token);
        },
        SocialAnswers::ReadOutcome);
}

} // namespace Dravelin::Social
