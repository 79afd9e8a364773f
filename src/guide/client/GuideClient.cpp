#include "guide/client/GuideClient.h"

#include "core/Contract.h"

namespace Dravelin::Guide {

namespace {

constexpr Contract Answers{.MaxLength = 8 * 1024 * 1024};

struct Envelope {
    static constexpr int Accepted = 1;
    static constexpr int NotAllowed = -3;
    static constexpr int NotFound = -4;

    bool success = false;
    int code = 0;
    Json data;
    RECORD(success, code, data | OrDefault())
};

struct ScenarioAnswer {
    GuideScenario scenario;

    static void Fields(auto& self, auto&& field) {
        GuideScenario::Fields(self.scenario, field);
        field("scenarioGuide", self.scenario.Guide | OrDefault());
        field("updatedAt", self.scenario.UpdatedAt | OrDefault());
    }
    std::string_view Contradiction() const { return scenario.Contradiction(); }
};

struct RoleAnswer {
    GuideRole role;
    qint64 scenario = 0;

    static void Fields(auto& self, auto&& field) {
        GuideRole::UnorderedFields(self.role, field);
        field("scenarioId", self.scenario | AtLeast(0));
        field("roleGuide", self.role.Guide | OrDefault());
    }
    std::string_view Contradiction() const { return role.Contradiction(); }
};

ApiError Refusal(int code) {
    const int status = code == Envelope::NotAllowed ? 403 : code == Envelope::NotFound ? 404 : 400;
    return {ApiErrorKind::Rejected, QString("GUIDE_CODE_%1").arg(code), status};
}

/// `parse` makes the result of the answer's data, and throws for what was not asked for.
template <class Parse, class T = std::invoke_result_t<Parse, const Json&>>
Task<ApiResult<T>> Read(std::shared_ptr<IUserTransport> transport, QString path, QString token, CancellationToken ct,
                        Parse parse) {
    try {
        ThrowIfCancelled(ct);
        const ApiResult<QString> reply = co_await transport->GetAsync(path, token, ct);
        ThrowIfCancelled(ct);
        if (reply.IsFailure())
            co_return ApiError(reply.Error().Kind, "GUIDE_UNAVAILABLE", reply.Error().HttpStatus);
        const auto envelope = Answers.Read<Envelope>(reply.Value());
        if (!envelope.success || envelope.code != Envelope::Accepted)
            co_return Refusal(envelope.code);
        co_return ApiResult<T>::Ok(parse(envelope.data), reply.UserSyncVersion());
    } catch (const OperationCancelled&) {
        co_return ApiError(ApiErrorKind::Cancelled, "GUIDE_CANCELLED");
    } catch (const std::exception&) {
        co_return ApiError(ApiErrorKind::Parse, "INVALID_GUIDE_RESPONSE");
    }
}

template <class T>
GuidePage<T> ReadPage(const Json& data, int number) {
    auto page = Answers.ReadPart<GuidePage<T>>(data);
    Require(page.Number == number, "The page is another one.");
    return page;
}

template <class T>
Task<ApiResult<T>> Refuse(const char* reason) {
    co_return ApiError(ApiErrorKind::InvalidRequest, reason);
}

} // namespace

GuideClient::GuideClient(std::shared_ptr<IUserTransport> transport) : m_transport(std::move(transport)) {
    if (!m_transport)
        throw std::invalid_argument("transport");
}

Task<ApiResult<GuidePage<GuideScenario>>> GuideClient::Scenarios(GuideSort sort, int page, QString token,
                                                                 CancellationToken ct) const {
    constexpr auto names = NamesOf(GuideSort());
    if (page < 1 || size_t(sort) >= names.size())
        return Refuse<GuidePage<GuideScenario>>("INVALID_GUIDE_PAGE");
    const QString path = QString("Senarios/GetScenarios?page=%1&pageSize=%2&sortMode=%3")
                             .arg(page)
                             .arg(GuidePage<GuideScenario>::Size)
                             .arg(names[size_t(sort)].data());
    return Read(m_transport, path, token, ct, [page](const Json& data) {
        const auto read = ReadPage<GuideScenario>(data, page);
        Require(Distinct(&GuideScenario::Id).ProblemWith(read.Items).empty(), "A scenario stands there twice.");
        Require(std::ranges::all_of(
                    read.Items, [](int approval) { return approval >= GuideScenario::TrialApproval; },
                    &GuideScenario::Approval),
                "A scenario is not public.");
        return read;
    });
}

Task<ApiResult<GuideScenario>> GuideClient::Scenario(int id, QString token, CancellationToken ct) const {
    if (id < 0)
        return Refuse<GuideScenario>("INVALID_SCENARIO");
    return Read(m_transport, QString("Senarios/GetScenario?scenarioId=%1").arg(id), token, ct, [id](const Json& data) {
        const auto answer = Answers.ReadPart<ScenarioAnswer>(data);
        Require(answer.scenario.Id == id, "The scenario is another one.");
        return answer.scenario;
    });
}

Task<ApiResult<GuidePage<GuideRole>>> GuideClient::Roles(int scenario, int page, QString token,
                                                         CancellationToken ct) const {
    if (page < 1 || scenario < 0)
        return Refuse<GuidePage<GuideRole>>("INVALID_ROLE_PAGE");
    const QString path = QString("Senarios/GetScenarioRoles?scenarioId=%1&page=%2&pageSize=%3")
                             .arg(scenario)
                             .arg(page)
                             .arg(GuidePage<GuideRole>::Size);
    return Read(m_transport, path, token, ct, [page](const Json& data) {
        const auto read = ReadPage<GuideRole>(data, page);
        const auto place = [](const GuideRole& role) { return std::pair(role.Order, role.Code); };
        Require(Distinct(&GuideRole::Code).ProblemWith(read.Items).empty() &&
                    std::ranges::is_sorted(read.Items, {}, place),
                "The roles are not in order.");
        return read;
    });
}

Task<ApiResult<GuideRole>> GuideClient::Role(int scenario, int role, QString token, CancellationToken ct) const {
    if (scenario < 0)
        return Refuse<GuideRole>("INVALID_SCENARIO");
    const QString path = QString("Senarios/GetScenarioRoleGuide?scenarioId=%1&roleCode=%2").arg(scenario).arg(role);
    return Read(m_transport, path, token, ct, [scenario, role](const Json& data) {
        const auto answer = Answers.ReadPart<RoleAnswer>(data);
        Require(answer.scenario == scenario && answer.role.Code == role, "The role is another one.");
        return answer.role;
    });
}

} // namespace Dravelin::Guide
