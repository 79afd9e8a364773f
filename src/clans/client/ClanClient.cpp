#include "clans/client/ClanClient.h"

#include "api/LoginRequestPaths.h"
#include "clans/client/ClanJson.h"

namespace Dravelin::Clans {

namespace {

constexpr ServiceCodes Codes{ClanClient::Cancelled, ClanClient::InvalidResponse, ClanClient::Unavailable,
                             ClanJson::Error};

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

QString PathOf(const ClanOperation& operation) {
    return operation.Kind == ClanOperationKind::Transfer ? "clan-achievements/treasury/transfers"
                                                         : "clan-achievements/vip-assignments";
}

Json BodyOf(const ClanOperation& operation) {
    const bool isTransfer = operation.Kind == ClanOperationKind::Transfer;
    return {{"OperationId", ToJson(operation.OperationId)},
            {"ClanId", operation.ClanId},
            {isTransfer ? "TargetUserId" : "UserId", operation.UserId},
            {isTransfer ? "Amount" : "QuotaId", operation.Value}};
}

} // namespace

ClanClient::ClanClient(const UserBackend& backend) : m_backend(backend, Codes) {}

Task<ApiResult<Clan>> ClanClient::Summary(int clan, CancellationToken ct) const {
    return m_backend.Read("clans/" + Id(clan) + "/summary", ct,
                          [=](const QString& answer) { return ClanJson::Summary(answer, clan); });
}

Task<ApiResult<ClanStats>> ClanClient::Stats(int clan, CancellationToken ct) const {
    return m_backend.Read("clan-achievements/" + Id(clan) + "/stats", ct,
                          [=](const QString& answer) { return ClanJson::Stats(answer, clan); });
}

Task<ApiResult<ClanMembersPage>> ClanClient::Members(int clan, ClanMemberSort sort, std::optional<QString> cursor,
                                                     CancellationToken ct) const {
    constexpr int longestCursor = 256;
    if (cursor && (cursor->isEmpty() || cursor->size() > longestCursor))
        return RefuseCall<ClanMembersPage>("INVALID_MEMBER_CURSOR");
    QString path = QString("clans/%1/members?sort=%2&count=%3")
                       .arg(Id(clan), sort == ClanMemberSort::Role ? "role" : "legacy")
                       .arg(ClanMembersPage::Size);
    if (cursor)
        path += "&cursor=" + LoginRequestPaths::Encode(*cursor);
    return m_backend.Read(path, ct,
                          [=](const QString& answer) { return ClanJson::Members(answer, clan, sort, cursor); });
}

Task<ApiResult<QList<ClanRow>>> ClanClient::Page(int clan, ClanSection section, ClanPageQuery query,
                                                 CancellationToken ct) const {
    if (!IsValid(section, query))
        return RefuseCall<QList<ClanRow>>("INVALID_PAGE");
    return m_backend.Read("clan-achievements/" + Id(clan) + '/' + PagePath(section, query), ct,
                          [=](const QString& answer) { return ClanJson::Page(answer, section, query); });
}

Task<ApiResult<ClanEligibility>> ClanClient::Eligibility(int clan, int user, CancellationToken ct) const {
    return m_backend.Read("clan-achievements/" + Id(clan) + "/vip-eligibility/" + Id(user), ct,
                          [=](const QString& answer) { return ClanJson::Eligibility(answer, user); });
}

Task<ApiResult<QList<tblClansAchivements>>> ClanClient::Badges(int clan, CancellationToken ct) const {
    const QString path = "services/GetClanAchievements?clanId=" + Id(clan) + "&lastAchievementId=-1";
    return m_backend.Read(path, ct, [](const QString& answer) {
        return FromJson<QList<tblClansAchivements>>(ParseJson(answer.toUtf8(), JsonOptions::Lenient()));
    });
}

Task<ApiResult<QString>> ClanClient::Responsibility(int clan, int membership, int user, QString value,
                                                    CancellationToken ct) const {
    if (!ValidResponsibility(value))
        return RefuseCall<QString>("INVALID_RESPONSIBILITY_TITLE");
    const QString path = "clans/" + Id(clan) + "/members/" + Id(membership) + "/responsibility";
    return m_backend.Change(path, Json{{"ResponsibilityTitle", value.trimmed()}}, ct, [=](const QString& answer) {
        return ClanJson::Responsibility(answer, clan, membership, user);
    });
}

Task<ApiResult<qint64>> ClanClient::Claim(int clan, int achievement, CancellationToken ct) const {
    return m_backend.MoveGems("clan-achievements/" + Id(clan) + "/claim", {{"AchievementId", achievement}}, ct,
                              [=](const QString& answer) { return ClanJson::Claim(answer, clan, achievement); });
}

Task<ApiResult<int>> ClanClient::ChangeMembership(int clan, int user, std::optional<int> rank,
                                                  CancellationToken ct) const {
    if (rank && (*rank < ClanMembership::Leader || *rank > ClanMembership::OrdinaryMember))
        return RefuseCall<int>("INVALID_CLAN_ROLE");
    QString path = QString("services/%1?clanId=%2&userId=%3")
                       .arg(rank ? "ChangeUserType" : "RemoveMemberFromClan", Id(clan), Id(user));
    if (rank)
        path += QString("&newUserType=%1").arg(*rank);
    path += "&TokenUser=" + LoginRequestPaths::Encode(m_backend.UserToken());
    return m_backend.Change(path, rank ? std::optional<Json>(std::in_place) : std::nullopt, ct,
                            [](const QString& answer) { return ClanAnswers.Read<int>(answer); });
}

Task<ApiResult<Json>> ClanClient::Operation(ClanOperation operation, int actor, CancellationToken ct) const {
    operation.Validate(actor);
    return m_backend.MoveGems(PathOf(operation), BodyOf(operation), ct,
                              [=](const QString& answer) { return ClanJson::Receipt(answer, operation, false); });
}

Task<ApiResult<Json>> ClanClient::Receipt(ClanOperation operation, int actor, CancellationToken ct) const {
    operation.Validate(actor);
    return m_backend.Read(PathOf(operation) + '/' + operation.OperationId.toString(QUuid::WithoutBraces), ct,
                          [=](const QString& answer) { return ClanJson::Receipt(answer, operation, true); });
}

} // namespace Dravelin::Clans
