#include "api/ApiOptions.h"

#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

QString Verdict(const QByteArray& json) {
    const auto options = FromJson<ApiOptions>(ParseJson(json), Binding::Exact);
    QString reason;
    const auto isValid = [&](const ApiEndpoint& endpoint) { return endpoint.IsValid(reason); };
    return options.Validate(reason) && std::ranges::all_of(options.endpoints, isValid) ? "valid" : reason;
}

TEST(ApiOptions, ValidationNamesWhatIsWrong) {
    for (const auto& [json, verdict] : {
             std::pair{R"({})", "هیچ اندپوینتی"},
             {R"({"endpoints": [{"id": 1}, {"id": 1, "enabled": false}]})", "'Clan' تکراری"},
             {R"({"endpoints": [{"id": 0, "enabled": false}]})", "'Main' تعریف نشده"},
             {R"({"endpoints": [{}]})", "'Main' هیچ هاستی ندارد"},
             {R"({"endpoints": [{"hosts": [{"baseUrl": " "}]}]})", "آدرس خالی"},
             {R"({"endpoints": [{"hosts": [{"baseUrl": " https://a ", "certificateMode": 1}]}]})", "'https://a/'"},
             {R"({"endpoints": [{}], "timeToken": {"order": ["year"]}})", "'timeToken'"},
             {R"({"endpoints": [{"hosts": [{"baseUrl": "https://a"}]}, {"id": 2, "enabled": false}]})", "valid"},
         })
        EXPECT_THAT(Verdict(json).toStdString(), testing::HasSubstr(verdict)) << json;
}

TEST(ApiOptions, UnusableValuesReadAsTheNearestUsableOnes) {
    const ApiOptions options{.serverTimePath = " ", .requestTimeoutSeconds = 0, .maxRetryBackoffSeconds = 3};
    EXPECT_EQ(options.ServerTimePath(), "services/GetTime");
    EXPECT_EQ(options.RequestTimeoutSeconds(), 1);
    EXPECT_EQ(options.MaxRetryBackoffSeconds(), 5);
}

} // namespace
} // namespace Dravelin
