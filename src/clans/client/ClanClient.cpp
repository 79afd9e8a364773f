#include "clans/client/ClanClient.h"

#include "account/GemTurn.h"
#include "api/FailedChange.h"
#include "api/LoginRequestPaths.h"
#include "clans/client/ClanJson.h"

namespace Dravelin::Clans {

namespace {

using Answer = Task<ApiResult<QString>>;

enum class Kind { Read, Change, GemChange };

ApiError FailureOf(const ApiError& error, Kind kind) {
    const QString code = ClanJson::Error(error.RawBody);
    ApiError failure(error.Kind, code.isEmpty() ? ClanClient::Unavailable : code, error.HttpStatus);
    if (kind == Kind::Read)
        return failure;
    // An answer that broke off after its status has not refused for certain.
    failure.OperationMayHaveCompleted = error.OperationMayHaveCompleted || error.Kind == ApiErrorKind::Network;
    return AsFailedChange(failure);
}

template <class T>
Task<ApiResult<T>> Call(Kind kind, CancellationToken ct, std::function<Answer()> send,
                        std::function<T(const QString&)> read) {
    bool isSent = false;
    const auto failure = [&](ApiErrorKind error, const char* message) {
        return ApiError(error, message, 0, {}, {}, {}, kind != Kind::Read && isSent);
    };
    try {
        const GemTurn turn = kind == Kind::GemChange ? co_await NextGemTurn() : nullptr;
        ThrowIfCancelled(ct);
        isSent = true;
        const ApiResult<QString> answer = co_await send();
        ThrowIfCancelled(ct);
        if (answer.IsFailure())
            co_return FailureOf(answer.Error(), kind);
        co_return ApiResult<T>::Ok(read(answer.Value()), answer.UserSyncVersion());
    } catch (const OperationCancelled&) {
        co_return failure(ApiErrorKind::Cancelled, ClanClient::Cancelled);
    } catch (const std::exception&) {
        co_return failure(ApiErrorKind::Parse, ClanClient::InvalidResponse);
    }
}

template <class T>
Task<ApiResult<T>> Refuse(const char* code) {
    co_return ApiError(ApiErrorKind::InvalidRequest, code);
}

QString Id(int value) {
    if (value < 1)
        throw std::invalid_argument("value");
    return QString::number(value);
}

bool IsValid(ClanSection section, const ClanPageQuery& query) {
    const bool isPaged = section >= ClanSection::Achievements && section < ClanSection::Overview;
    const bool hasPlace = query.LastId == -1 || query.LastId > 0;
    const bool hasPeriod = query.Days == 0 || query.Days == 7 || query.Days == 30;
    const bool hasWholeCursor =
        section != ClanSection::Activity || query.AfterValue.has_value() == query.AfterUserId.has_value();
    return isPaged && hasPlace && query.Metric >= 0 && query.Metric <= 4 && hasPeriod && hasWholeCursor;
}

QString PagePath(ClanSection section, const ClanPageQuery& query) {
    const auto after = [&](const char* segment) {
        return QString("%1?count=%2&lastId=%3").arg(segment).arg(ClanPageQuery::Size).arg(query.LastId);
    };
    const auto date = [](const char* name, const std::optional<QString>& value) {
        return value ? QString("&%1=%2").arg(name, LoginRequestPaths::Encode(*value)) : QString();
    };
    switch (section) {
    case ClanSection::Achievements: return "catalog";
    case ClanSection::Received: return after("received");
    case ClanSection::Events: return after("events");
    case ClanSection::Treasury: return after("treasury/transactions");
    case ClanSection::Quotas: return after("quotas") + (query.AvailableOnly ? "&availableOnly=true" : "");
    case ClanSection::Assignments: return after("vip-assignments");
    case ClanSection::Daily:
        return QString("daily?count=%1").arg(ClanPageQuery::Size) + date("beforeDate", query.BeforeDate);
    default: break;
    }
    QString path =
        QString("members?count=%1&metric=%2&days=%3").arg(ClanPageQuery::Size).arg(query.Metric).arg(query.Days);
    if (query.AfterValue)
        path += QString("&afterValue=%1&afterUserId=%2").arg(*query.AfterValue).arg(*query.AfterUserId);
    return path + date("asOfDate", query.AsOfDate);
}

Json BodyOf(const ClanOperation& operation) {
    const bool isTransfer = operation.Kind == ClanOperationKind::Transfer;
    return {{"OperationId", ToJson(operation.OperationId)},
            {"ClanId", operation.ClanId},
            {isTransfer ? "TargetUserId" : "UserId", operation.UserId},
            {isTransfer ? "Amount" : "QuotaId", operation.Value}};
}

} // namespace

ClanClient::ClanClient(std::shared_ptr<IUserTransport> transport) : m_transport(std::move(transport)) {
    if (!m_transport)
        throw std::invalid_argument("transport");
}

Task<ApiResult<Clan>> ClanClient::Summary(int clan, QString token, CancellationToken ct) const {
    const QString path = "clans/" + Id(clan) + "/summary";
    return Call<Clan>(
        Kind::Read, ct, [=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
        [=](const QString& answer) { return ClanJson::Summary(answer, clan); });
}

Task<ApiResult<ClanStats>> ClanClient::Stats(int clan, QString token, CancellationToken ct) const {
    const QString path = "clan-achievements/" + Id(clan) + "/stats";
    return Call<ClanStats>(
        Kind::Read, ct, [=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
        [=](const QString& answer) { return ClanJson::Stats(answer, clan); });
}

Task<ApiResult<ClanMembersPage>> ClanClient::Members(int clan, ClanMemberSort sort, std::optional<QString> cursor,
                                                     QString token, CancellationToken ct) const {
    constexpr int longestCursor = 256;
    if (cursor && (cursor->isEmpty() || cursor->size() > longestCursor))
        return Refuse<ClanMembersPage>("INVALID_MEMBER_CURSOR");
    QString path = QString("clans/%1/members?sort=%2&count=%3")
                       .arg(Id(clan), sort == ClanMemberSort::Role ? "role" : "legacy")
                       .arg(ClanMembersPage::Size);
    if (cursor)
        path += "&cursor=" + LoginRequestPaths::Encode(*cursor);
    return Call<ClanMembersPage>(
        Kind::Read, ct, [=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
        [=](const QString& answer) { return ClanJson::Members(answer, clan, sort, cursor); });
}

Task<ApiResult<QList<ClanRow>>> ClanClient::Page(int clan, ClanSection section, ClanPageQuery query, QString token,
                                                 CancellationToken ct) const {
    if (!IsValid(section, query))
        return Refuse<QList<ClanRow>>("INVALID_PAGE");
    const QString path = "clan-achievements/" + Id(clan) + '/' + PagePath(section, query);
    return Call<QList<ClanRow>>(
        Kind::Read, ct, [=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
        [=](const QString& answer) { return ClanJson::Page(answer, section, query); });
}

Task<ApiResult<ClanEligibility>> ClanClient::Eligibility(int clan, int user, QString token,
                                                         CancellationToken ct) const {
    const QString path = "clan-achievements/" + Id(clan) + "/vip-eligibility/" + Id(user);
    return Call<ClanEligibility>(
        Kind::Read, ct, [=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
        [=](const QString& answer) { return ClanJson::Eligibility(answer, user); });
}

Task<ApiResult<QList<tblClansAchivements>>> ClanClient::Badges(int clan, QString token, CancellationToken ct) const {
    const QString path = "services/GetClanAchievements?clanId=" + Id(clan) + "&lastAchievementId=-1";
    return Call<QList<tblClansAchivements>>(
        Kind::Read, ct, [=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
        [](const QString& answer) {
            return FromJson<QList<tblClansAchivements>>(ParseJson(answer.toUtf8(), JsonOptions::Lenient()));
        });
}

Task<ApiResult<QString>> ClanClient::Responsibility(int clan, int membership, int user, QString value, QString token,
                                                    CancellationToken ct) const {
    if (!ValidResponsibility(value))
        return Refuse<QString>("INVALID_RESPONSIBILITY_TITLE");
    const QString path = "clans/" + Id(clan) + "/members/" + Id(membership) + "/responsibility";
    const Json body{{"ResponsibilityTitle", value.trimmed()}};
    return Call<QString>(
        Kind::Change, ct, [=, transport = m_transport] { return transport->PostAsync(path, body, token, ct); },
        [=](const QString& answer) { return ClanJson::Responsibility(answer, clan, membership, user); });
}

Task<ApiResult<qint64>> ClanClient::Claim(int clan, int achievement, QString token, CancellationToken ct) const {
    const QString path = "clan-achievements/" + Id(clan) + "/claim";
    const Json body{{"AchievementId", achievement}};
    return Call<qint64>(
        Kind::GemChange, ct, [=, transport = m_transport] { return transport->PostAsync(path, body, token, ct); },
        [=](const QString& answer) { return ClanJson::Claim(answer, clan, achievement); });
}

Task<ApiResult<int>> ClanClient::ChangeMembership(int clan, int user, std::optional<int> rank, QString token,
                                                  CancellationToken ct) const {
    if (rank && (*rank < ClanMembership::Leader || *rank > ClanMembership::OrdinaryMember))
        return Refuse<int>("INVALID_CLAN_ROLE");
    QString path = QString("services/%1?clanId=%2&userId=%3")
                       .arg(rank ? "ChangeUserType" : "RemoveMemberFromClan", Id(clan), Id(user));
    if (rank)
        path += QString("&newUserType=%1").arg(*rank);
    path += "&TokenUser=" + LoginRequestPaths::Encode(token);
    return Call<int>(
        Kind::Change, ct,
        [=, transport = m_transport] {
            return rank ? transport->PostAsync(path, {}, token, ct) : transport->GetAsync(path, token, ct);
        },
        [](const QString& answer) { return ClanAnswers.Read<int>(answer); });
}

Task<ApiResult<Json>> ClanClient::Operation(ClanOperation operation, int actor, QString token, CancellationToken ct,
                                            bool receiptOnly) const {
    operation.Validate(actor);
    const QString path = operation.Kind == ClanOperationKind::Transfer ? "clan-achievements/treasury/transfers"
                                                                       : "clan-achievements/vip-assignments";
    return Call<Json>(
        receiptOnly ? Kind::Read : Kind::GemChange, ct,
        [=, transport = m_transport] {
            return receiptOnly ? transport->GetAsync(path + '/' + operation.OperationId.toString(QUuid::WithoutBraces),
                                                     token, ct)
                               : transport->PostAsync(path, BodyOf(operation), token, ct);
        },
        [=](const QString& answer) { return ClanJson::Receipt(answer, operation, receiptOnly); });
}

} // namespace Dravelin::Clans
