#include "guide/client/GuideClient.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Guide {
namespace {

class GuideClientTest : public CoreTest {
public:
    /// "Ok", or the error's message and status.
    template <class T>
    QString OutcomeOf(Task<ApiResult<T>> call) {
        const ApiResult<T> result = Await(std::move(call));
        return result.IsSuccess() ? "Ok" : QString("%1 %2").arg(result.Error().Message).arg(result.Error().HttpStatus);
    }
    void Answer(const Json& envelope) { backend->Answer(QString::fromUtf8(WriteJson(envelope))); }
    void AnswerWith(const Json& data) { Answer({{"success", true}, {"code", 1}, {"data", data}}); }

    std::shared_ptr<ScriptedBackend> backend = std::make_shared<ScriptedBackend>();
    GuideClient client{{backend, "token"}};
};

const Json Scenario{{"scenarioId", 3},    {"creatorUserId", 7},     {"isOfficial", false}, {"approvalStatus", 1},
                    {"title", "شب"},      {"creatorName", nullptr}, {"imagePresetId", 4},  {"playCount", 5},
                    {"viewCount", 6},     {"trendScore", 7},        {"winCitizens", 1},    {"winDeraz", 2},
                    {"winIndependent", 0}};

Json PageOf(std::initializer_list<Json> items) {
    return {{"page", 1}, {"pageSize", 20}, {"items", Json(Json::array_t(items))}, {"hasMore", false}};
}

Json Role(int code, int order) {
    return {{"roleCode", code}, {"side", 1}, {"sortOrder", order}, {"roleName", "ناتو"}, {"imageUrl", "https://x.y/z"},
            {"extra", {}}};
}

const QString Broken = "INVALID_GUIDE_RESPONSE 0";

TEST_F(GuideClientTest, AScenarioMustKeepTheContract) {
    struct Case {
        const char* field;
        Json value;
        bool isRead;
    };
    const Case cases[] = {
        {"/scenarioId", 3, true},
        {"/scenarioId", "3", false},
        {"/scenarioId", 3.0, false},
        {"/title", nullptr, false},
        {"/title", "", true},
        {"/isOfficial", true, false},
        {"/creatorUserId", 0, false},
        {"/approvalStatus", 0, false},
        {"/approvalStatus", 3, false},
        {"/playCount", -1, false},
        {"/playCount", 9223372036854775808U, false},
        {"/imagePresetId", nullptr, false},
        {"/imageUrl", " ", true},
        {"/imageUrl", "https://x.y/z", false},
        {"/TITLE", "دو بار", false},
    };
    for (const auto& [field, value, isRead] : cases) {
        SCOPED_TRACE(field);
        Json scenario = Scenario;
        scenario[Json::json_pointer(field)] = value;
        AnswerWith(PageOf({scenario}));
        EXPECT_EQ(OutcomeOf(client.Scenarios(GuideSort::TrendDaily, 1)), isRead ? "Ok" : Broken);
    }
    EXPECT_EQ(backend->requests.first(), "Senarios/GetScenarios?page=1&pageSize=20&sortMode=TrendDaily");

    // A picture in the web, of the longest address and one more.
    for (const int length : {500, 501}) {
        Json scenario = Scenario;
        scenario["imagePresetId"] = nullptr;
        scenario["imageUrl"] = std::string(length, 'x');
        AnswerWith(PageOf({scenario}));
        EXPECT_EQ(OutcomeOf(client.Scenarios(GuideSort::Newest, 1)), length == 500 ? "Ok" : Broken);
    }
}

TEST_F(GuideClientTest, APageMustBeTheOneAskedFor) {
    Json more = PageOf({});
    more["hasMore"] = true;
    Json small = PageOf({Scenario});
    small["pageSize"] = 10;
    Json many = PageOf({});
    for (int id = 0; id < 21; ++id) {
        many["items"].push_back(Scenario);
        many["items"].back()["scenarioId"] = id;
    }
    for (const Json& page : {more, small, many, PageOf({Scenario, Scenario}), PageOf({1})}) {
        AnswerWith(page);
        EXPECT_EQ(OutcomeOf(client.Scenarios(GuideSort::Newest, 1)), Broken);
    }
    AnswerWith(PageOf({}));
    EXPECT_EQ(OutcomeOf(client.Scenarios(GuideSort::Newest, 1)), "Ok");
    EXPECT_EQ(OutcomeOf(client.Scenarios(GuideSort::Newest, 2)), Broken);

    const std::pair<Json, QString> roles[] = {{PageOf({Role(5, 1), Role(9, 1), Role(1, 2)}), "Ok"},
                                              {PageOf({Role(9, 1), Role(5, 1)}), Broken},
                                              {PageOf({Role(5, 1), Role(5, 2)}), Broken}};
    for (const auto& [page, outcome] : roles) {
        AnswerWith(page);
        EXPECT_EQ(OutcomeOf(client.Roles(3, 1)), outcome);
    }
}

TEST_F(GuideClientTest, AGuideMustBeTheOneAskedFor) {
    Json scenario = Scenario;
    scenario["approvalStatus"] = -2;
    scenario["scenarioGuide"] = "متن";
    AnswerWith(scenario);
    EXPECT_EQ(Await(client.Scenario(3)).Value().Guide, "متن");
    EXPECT_EQ(OutcomeOf(client.Scenario(0)), Broken);

    Json role = Role(-5, 0);
    role.erase("sortOrder");
    role["scenarioId"] = 3;
    AnswerWith(role);
    EXPECT_EQ(OutcomeOf(client.Role(3, -5)), "Ok");
    EXPECT_EQ(backend->LastRequest(), "Senarios/GetScenarioRoleGuide?scenarioId=3&roleCode=-5");
    EXPECT_EQ(OutcomeOf(client.Role(3, 5)), Broken);
    EXPECT_EQ(OutcomeOf(client.Role(4, -5)), Broken);
}

TEST_F(GuideClientTest, WhatFailsSaysWhy) {
    const std::pair<Json, const char*> refusals[] = {{{{"success", false}, {"code", -3}}, "GUIDE_CODE_-3 403"},
                                                     {{{"success", true}, {"code", -4}}, "GUIDE_CODE_-4 404"},
                                                     {{{"success", false}, {"code", 1}}, "GUIDE_CODE_1 400"},
                                                     {{{"success", true}, {"code", 1}}, "INVALID_GUIDE_RESPONSE 0"}};
    for (const auto& [envelope, outcome] : refusals) {
        Answer(envelope);
        EXPECT_EQ(OutcomeOf(client.Scenario(3)), outcome);
    }
    backend->answer = ApiError(ApiErrorKind::Http, "token=secret", 502);
    EXPECT_EQ(OutcomeOf(client.Scenario(3)), "GUIDE_UNAVAILABLE 502");

    backend->requests.clear();
    CancellationSource cancelled;
    cancelled.Cancel();
    EXPECT_EQ(OutcomeOf(client.Scenario(3, cancelled.Token())), "GUIDE_CANCELLED 0");
    EXPECT_EQ(OutcomeOf(client.Scenarios(GuideSort::Newest, 0)), "INVALID_GUIDE_PAGE 0");
    EXPECT_EQ(OutcomeOf(client.Scenarios(GuideSort(8), 1)), "INVALID_GUIDE_PAGE 0");
    EXPECT_EQ(OutcomeOf(client.Scenario(-1)), "INVALID_SCENARIO 0");
    EXPECT_EQ(OutcomeOf(client.Roles(3, 0)), "INVALID_ROLE_PAGE 0");
    EXPECT_EQ(OutcomeOf(client.Role(-1, 0)), "INVALID_SCENARIO 0");
    EXPECT_TRUE(backend->requests.isEmpty());
}

} // namespace
} // namespace Dravelin::Guide
