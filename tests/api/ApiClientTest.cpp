#include "api/ApiClient.h"

#include "core/Setting.h"
#include "localserver/https/BackendClock.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin {
namespace {

using enum ApiErrorKind;
using Local::Fault;
using Local::Response;

struct Prize {
    int gem = 0;
    RECORD(gem)
};

class ApiClientTest : public LocalServersTest {
public:
    ApiClientTest() { ServePrize(Https()); }

    static void ServePrize(Local::HttpServer& server) {
        for (const char* verb : {"GET", "POST"})
            server.Route(verb, "services/Prize", Local::WithTimeToken([](const Local::Request&) {
                             return Response::Text(R"({"Gem": 7})").WithHeader("X-User-Sync-Version", "42");
                         }));
    }

    std::shared_ptr<ApiClient> Client(EndpointId id = EndpointId::Main) {
        return std::make_shared<ApiClient>(*Setting<ApiOptions>().FindEndpoint(id), Setting<ApiOptions>(),
                                           [this] { return userToken; });
    }
    Local::Request LastRequest() { return Https().Requests().last(); }
    qsizetype ClockReadings() { return Https().Requests("services/GetTime").size(); }

    QString userToken = "stored-token";
    std::shared_ptr<ApiClient> api = Client();
};

TEST_F(ApiClientTest, FirstCallsShareOneProbeAndCarryBothTokens) {
    auto first = api->GetAsync<Prize>("/services/Prize");
    auto second = api->PostForUserAsync("services/Prize", {{"name", "آرش"}}, "given-token");
    const ApiResult<Prize> prize = Await(std::move(first));
    ASSERT_TRUE(prize.IsSuccess()) << prize.ToString().toStdString();
    EXPECT_EQ(prize.Value().gem, 7);
    EXPECT_EQ(prize.UserSyncVersion(), 42);
    EXPECT_EQ(Await(std::move(second)).Value(), R"({"Gem": 7})");

    EXPECT_EQ(ClockReadings(), 1);
    for (const Local::Request& request : Https().Requests("services/Prize")) {
        const bool isPost = request.method == "POST";
        EXPECT_EQ(request.Header("TokenUser"), isPost ? "given-token" : "stored-token");
        EXPECT_EQ(request.Header("Content-Type"), isPost ? "application/json" : "");
        EXPECT_EQ(request.body, isPost ? R"({"name":"آرش"})" : "");
    }
}

TEST_F(ApiClientTest, MalformedCallsAreRefusedUnsent) {
    userToken.clear();
    EXPECT_EQ(Await(api->GetAsync("services/Prize")).Error().Kind, Auth);
    EXPECT_EQ(Await(api->GetForUserAsync("services/Prize", " ")).ToString(), "Auth: A session token is required.");
    EXPECT_EQ(Await(api->GetAnonymousAsync(" ")).Error().Kind, InvalidRequest);
    for (const auto& [verb, method] :
         {std::pair{"get", "Prize"}, {"PUT", "Prize"}, {"GET", ""}, {"GET", "/Prize"}, {"GET", "https://a/Prize"}})
        EXPECT_EQ(Await(api->SendLegacyAsync(verb, method, {}, true)).Error().Kind, InvalidRequest) << method;
    EXPECT_EQ(Https().Requests().size(), ClockReadings());
}

TEST_F(ApiClientTest, BadAnswersBecomeTheirKindOfError) {
    const auto badVersion = Response::Text("{}").WithHeader("X-User-Sync-Version", "-1");
    for (const auto& [fault, kind, status] : {std::tuple{Fault::Status(404), Http, 404},
                                              {Fault::Status(200, " "), Parse, 0},
                                              {Fault::Status(200, "null"), Parse, 0},
                                              {Fault::Status(200, "[1]"), Parse, 0},
                                              {Fault::Rubbish(), Parse, 0},
                                              {Fault::Answer(badVersion), Network, 0},
                                              {Fault::Dropped(), Network, 0},
                                              {Fault::Endless(), Network, 200}}) {
        Https().SetFault("services/Prize", fault, 1);
        const ApiError error = Await(api->GetAsync<Prize>("services/Prize?password=secret")).Error();
        EXPECT_EQ(error.Kind, kind) << error.Message.toStdString();
        EXPECT_EQ(error.HttpStatus, status) << error.Message.toStdString();
        EXPECT_FALSE(error.ToString().contains("secret"));
    }
    EXPECT_FALSE(Logged("secret"));
}

TEST_F(ApiClientTest, TheClockIsReadAgainAfterARefusal) {
    Https().SetFault("services/Prize", Fault::Status(401, "no"), 1);
    const ApiError error = Await(api->GetAsync("services/Prize")).Error();
    EXPECT_EQ(error.ToString(), "Http (401): HTTP status 401");
    EXPECT_EQ(error.RawBody, "no");

    EXPECT_TRUE(Await(api->GetAsync("services/Prize")).IsSuccess());
    EXPECT_EQ(ClockReadings(), 2);
}

TEST_F(ApiClientTest, LegacyCallsCarryNoUserTokenAndSendTextAsItIs) {
    EXPECT_TRUE(Await(api->SendLegacyAsync("POST", "Prize?at=12:30", "a \"text\"", true)).IsSuccess());
    EXPECT_EQ(LastRequest().body, "a \"text\"");
    EXPECT_EQ(LastRequest().Header("TokenUser"), "");

    EXPECT_EQ(Await(api->SendLegacyAsync("GET", "Prize", {}, false)).Error().HttpStatus, 401);
    EXPECT_EQ(LastRequest().Header("Token"), "");
}

TEST_F(ApiClientTest, SensitiveCallsAcceptOnlyTheirOwnStatusAndNoRedirect) {
    const auto answerWith = [this](int status) {
        ASSERT_TRUE(Await(api->GetServiceTokenAsync()).IsSuccess());
        for (const char* path : {"services/registernew", "services/Remove", "logout"})
            Https().SetFault(path, Fault::Answer(Response::Status(status).WithHeader("Location", "/services/Prize")));
    };
    const auto registration = [this] { return Await(api->SendLegacyAsync("POST", "registernew", {}, true)); };
    const auto logout = [this] { return Await(api->PostAnonymousNoContentAsync("logout", {})); };

    answerWith(204);
    EXPECT_EQ(registration().ToString(), "Http (204): Unexpected HTTP success status.");
    EXPECT_TRUE(logout().IsSuccess());
    answerWith(200);
    EXPECT_TRUE(registration().IsSuccess());
    EXPECT_EQ(logout().Error().Kind, Http);

    answerWith(307);
    EXPECT_EQ(registration().Error().Message, "Registration redirected.");
    EXPECT_EQ(logout().Error().HttpStatus, 307);
    const QString removal = "services/RemoveMemberFromClan?id=1";
    EXPECT_TRUE(Await(Client(EndpointId::Clan)->GetAsync(removal)).Error().OperationMayHaveCompleted);
    EXPECT_EQ(LastRequest().Header("Cache-Control"), "no-store");
    for (const char* gift : {"clan-achievements/treasury/transfers", "clan-achievements/vip-assignments"}) {
        Https().SetFault(gift, Fault::Answer(Response::Status(307).WithHeader("Location", "/services/Prize")));
        EXPECT_EQ(Await(Client(EndpointId::Clan)->PostAsync(gift, {})).Error().HttpStatus, 307);
    }
    EXPECT_TRUE(Https().Requests("services/Prize").isEmpty());
    EXPECT_TRUE(Await(api->GetAsync(removal)).IsSuccess()) << "an ordinary request on Main";
}

TEST_F(ApiClientTest, PasswordsGoOnlyToAPlainHttpsAddress) {
    Setting<ApiOptions>().endpoints[0].hosts[0].baseUrl.replace("https://", "https://someone@");
    api = Client();
    EXPECT_EQ(Await(api->SendLegacyAsync("POST", "RegisterNew", {}, true)).Error().Message,
              "Registration requires HTTPS.");
    EXPECT_EQ(Await(api->PostAnonymousNoContentAsync("logout", {})).Error().Kind, InvalidRequest);
    EXPECT_EQ(Https().Requests().size(), ClockReadings());
}

TEST_F(ApiClientTest, TheLogSaysOnceWhyAHostCannotBeUsed) {
    Setting<ApiOptions>().endpoints[0].hosts[0].baseUrl.replace("https://", "https://owner:secret@");
    api = Client();
    for (const auto& [fault, reason] :
         {std::pair{Fault::Status(404), "services/GetTime cannot be used: HTTP status 404"},
          {Fault::Rubbish(), "services/GetTime cannot be used: Its answer is not the time."}}) {
        Https().SetFault("services/GetTime", fault);
        for (int attempt = 0; attempt < 2; ++attempt) {
            EXPECT_TRUE(Await(api->GetAsync("services/Prize")).IsFailure());
            api->EndBackoff();
        }
        EXPECT_EQ(LogLines().filter(reason).size(), 1) << reason;
    }
    Setting<ApiOptions>().endpoints[0].hosts[0].baseUrl.remove("https://");
    EXPECT_TRUE(Await(Client()->GetAsync("services/Prize")).IsFailure());
    EXPECT_TRUE(Logged("An unreadable address cannot be used"));
    EXPECT_FALSE(Logged("secret"));
}

TEST_F(ApiClientTest, RequestsMoveToTheNextHostAndItsClockAfterThreeFailures) {
    Local::LocalServers spare;
    ServePrize(spare.Https());
    spare.Https().KeepRequests();
    const auto spareHost = FromJson<ApiOptions>(spare.clientSettings["api"]).endpoints[0].hosts[0];
    Setting<ApiOptions>().endpoints[0].hosts += spareHost;
    api = Client();
    spare.Https().SetFault("services/GetTime", Fault::Late(), 1);
    ASSERT_TRUE(Await(api->GetAsync("services/Prize")).IsSuccess());
    ASSERT_TRUE(WaitFor([&] { return spare.Https().LateAnswerCount() == 1; }));
    spare.Https().ReleaseLateAnswers();
    ASSERT_TRUE(WaitFor([&] { return api->HostRanking().contains(spareHost.BaseUrl()); }));

    Https().SetFault("", Fault::Dropped());
    for (int failure = 0; failure < 3; ++failure)
        EXPECT_EQ(Await(api->GetAsync("services/Prize")).Error().Kind, Network);
    EXPECT_TRUE(Await(api->GetAsync("services/Prize")).IsSuccess());
    EXPECT_EQ(api->SelectedHost(), spareHost.BaseUrl());
    EXPECT_EQ(spare.Https().Requests("services/GetTime").size(), 2);
    // The first host was asked as well, which it may notice late.
    ASSERT_TRUE(WaitFor([&] { return ClockReadings() == 2; }));

    Https().ClearFaults();
    spare.Https().SetFault("", Fault::Dropped());
    EXPECT_EQ(Await(api->PostAsync("services/Prize", {})).Error().Kind, Network);
    api->EndBackoff();
    EXPECT_TRUE(Await(api->GetAsync("services/Prize")).IsSuccess()) << "The player has asked again.";
    EXPECT_EQ(ClockReadings(), 3);
    EXPECT_EQ(Https().Requests("services/Prize").last().method, "GET");

    spare.Https().ClearFaults();
    Https().SetFault("", Fault::Status(502));
    EXPECT_EQ(Await(api->GetAsync("services/Prize")).Error().HttpStatus, 502);
    api->EndBackoff();
    EXPECT_TRUE(Await(api->GetAsync("services/Prize")).IsSuccess()) << "Only the web server before it is alive.";
}

TEST_F(ApiClientTest, ARunningRequestOutlivesItsClientAndCanBeCancelled) {
    Https().SetFault("services/Prize", Fault::Late());
    const CancellationSource source;
    auto running = api->GetAsync("services/Prize", source.Token());
    api.reset();
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    source.Cancel();
    EXPECT_EQ(Await(std::move(running)).ToString(), "Cancelled: درخواست لغو شد.");
}

} // namespace
} // namespace Dravelin
