#include "guide/client/GuideClient.h"

#include "core/Contract.h"

namespace Dravelin::Guide {

namespace {

constexpr ServiceCodes Codes{"GUIDE_CANCELLED", "INVALID_GUIDE_RESPONSE", "GUIDE_UNAVAILABLE"};
constexpr Contract Answers{.maxLength = 8 * 1024 * 1024};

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

/// What the service answered with, unless it refused.
Json DataOf(const QString& answer) {
    auto envelope = Answers.Read<Envelope>(answer);
    if (!envelope.success || envelope.code != Envelope::Accepted)
        throw ServiceFailure(Refusal(envelope.code));
    return std::move(envelope.data);
}

template <class T>
GuidePage<T> ReadPage(const QString& answer, int number) {
    auto page = Answers.ReadPart<GuidePage<T>>(DataOf(answer));
    Require(page.Number == number, "The page is another one.");
    return page;
}

} // namespace

GuideClient::GuideClient(const UserBackend& backend) : m_backend(backend, Codes) {}

Task<ApiResult<GuidePage<GuideScenario>>> GuideClient::Scenarios(GuideSort sort, int page, CancellationToken ct) const {
    constexpr auto names = NamesOf(GuideSort());
    if (page < 1 || size_t(sort) >= names.size())
        return RefuseCall<GuidePage<GuideScenario>>("INVALID_GUIDE_PAGE");
    const QString path = QString("Senarios/GetScenarios?page=%1&pageSize=%2&sortMode=%3")
                             .arg(page)
                             .arg(GuidePage<GuideScenario>::Size)
                             .arg(names[size_t(sort)].data());
    return m_backend.Read(path, ct, [page](const QString& answer) {
        const auto read = ReadPage<GuideScenario>(answer, page);
        Require(Distinct(&GuideScenario::Id).ProblemWith(read.Items).empty(), "A scenario stands there twice.");
        Require(std::ranges::all_of(
                    read.Items, [](int approval) { return approval >= GuideScenario::TrialApproval; },
                    &GuideScenario::Approval),
                "A scenario is not public.");
        return read;
    });
}

Task<ApiResult<GuideScenario>> GuideClient::Scenario(int id, CancellationToken ct) const {
    if (id < 0)
        return RefuseCall<GuideScenario>("INVALID_SCENARIO");
    return m_backend.Read(QString("Senarios/GetScenario?scenarioId=%1").arg(id), ct, [id](const QString& answer) {
        const auto guide = Answers.ReadPart<ScenarioAnswer>(DataOf(answer));
        Require(guide.scenario.Id == id, "The scenario is another one.");
        return guide.scenario;
    });
}

Task<ApiResult<GuidePage<GuideRole>>> GuideClient::Roles(int scenario, int page, CancellationToken ct) const {
    if (page < 1 || scenario < 0)
        return RefuseCall<GuidePage<GuideRole>>("INVALID_ROLE_PAGE");
    const QString path = QString("Senarios/GetScenarioRoles?scenarioId=%1&page=%2&pageSize=%3")
                             .arg(scenario)
                             .arg(page)
                             .arg(GuidePage<GuideRole>::Size);
    return m_backend.Read(path, ct, [page](const QString& answer) {
        const auto read = ReadPage<GuideRole>(answer, page);
        const auto place = [](const GuideRole& role) { return std::pair(role.Order, role.Code); };
        Require(Distinct(&GuideRole::Code).ProblemWith(read.Items).empty() &&
                    std::ranges::is_sorted(read.Items, {}, place),
                "The roles are not in order.");
        return read;
    });
}

Task<ApiResult<GuideRole>> GuideClient::Role(int scenario, int role, CancellationToken ct) const {
    if (scenario < 0)
        return RefuseCall<GuideRole>("INVALID_SCENARIO");
    const QString path = QString("Senarios/GetScenarioRoleGuide?scenarioId=%1&roleCode=%2").arg(scenario).arg(role);
    return m_backend.Read(path, ct, [scenario, role](const QString& answer) {
        const auto guide = Answers.ReadPart<RoleAnswer>(DataOf(answer));
        Require(guide.scenario == scenario && guide.role.Code == role, "The role is another one.");
        return guide.role;
    });
}

} // namespace Dravelin::Guide
