#include "services/hub/ServiceHub.h"

#include "account/CustomizationSessionCoordinator.h"
#include "assets/AssetDeliveryService.h"
#include "core/Setting.h"
#include "services/hub/ResultsClient.h"
#include "settings/GameState.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin {
namespace {

class ServiceHubTest : public LocalServersTest {
public:
    ServiceHubTest() { assets = {.Enabled = true, .CatalogUrl = "https://assets.example/catalog.json"}; }
    ~ServiceHubTest() override { ServiceHub::FindRetainedService = nullptr; }

    ServiceHub* Compose() {
        Load("import Dravelin.Services\nItem { ServiceHub {} }");
        return ServiceHub::Instance;
    }

    QList<ApiEndpoint>& endpoints = Setting<ApiOptions>().endpoints;
    AssetDeliveryOptions& assets = Setting<AssetDeliveryOptions>();
};

TEST_F(ServiceHubTest, ABrokenServiceCostsOnlyItself) {
    endpoints[int(EndpointId::Clan)].hosts.clear();
    assets.CatalogUrl.clear();
    const ServiceHub* hub = Compose();

    EXPECT_TRUE(hub->Api() && hub->IsAvailable(EndpointId::Social) && hub->Customization());
    EXPECT_EQ(hub->GetClient(EndpointId::Clan), nullptr);
    EXPECT_TRUE(Logged("سرویس 'Clan' رد شد"));
    EXPECT_EQ(hub->AssetDelivery(), nullptr);
    EXPECT_TRUE(hub->AssetDeliveryConfigurationError());
}

TEST_F(ServiceHubTest, NothingIsSentInTheClearButToTheOwnMachine) {
    endpoints[int(EndpointId::Main)].hosts.append({.baseUrl = "http://elsewhere.example"});
    endpoints[int(EndpointId::Clan)].hosts = {{.baseUrl = "http://localhost:1"}};
    endpoints[int(EndpointId::Social)].hosts = {
        {.baseUrl = "http://elsewhere.example"}, {.baseUrl = "elsewhere.example"}, {.baseUrl = "203.0.113.7:5000"}};
    const ServiceHub* hub = Compose();
    EXPECT_TRUE(hub->IsAvailable(EndpointId::Main) && hub->IsAvailable(EndpointId::Clan));
    EXPECT_FALSE(hub->IsAvailable(EndpointId::Social));
}

TEST_F(ServiceHubTest, WithoutMainThereIsNoClientAtAll) {
    std::ranges::reverse(endpoints);
    for (const ApiEndpoint& main : {ApiEndpoint{.enabled = true}, ApiEndpoint{.enabled = false}}) {
        endpoints.last() = main;
        const ServiceHub* hub = Compose();
        EXPECT_FALSE(hub->IsAvailable(EndpointId::Main) || hub->IsAvailable(EndpointId::Social) ||
                     hub->Customization());
        EXPECT_NE(hub->AssetDelivery(), nullptr);
    }
}

TEST_F(ServiceHubTest, ASecondHubRemovesItselfAndHidingEndsTheSession) {
    ServiceHub* hub = Compose();
    const SessionPtr session = hub->Customization()->BeginSession(hub->CustomizationRealm(), 1, "token");
    addComponent<ServiceHub>(stage->Scene());
    Frames();
    EXPECT_EQ(componentsInChildren<ServiceHub>(stage->Scene()), QList{hub});
    EXPECT_FALSE(session->IsEnded());

    hide(stage->Scene());
    EXPECT_TRUE(session->IsEnded());
}

TEST_F(ServiceHubTest, AnAssetServiceThatWasHandedOverServesTheNextScene) {
    ServiceHub* hub = Compose();
    const std::shared_ptr<AssetDeliveryService> kept = hub->TransferPublicAssetLifetime();
    EXPECT_THROW(hub->TransferPublicAssetLifetime(), std::logic_error);
    ServiceHub::FindRetainedService = [kept, identity = hub->PublicAssetIdentity()](const QString& wanted) {
        return wanted == identity ? kept : nullptr;
    };

    hub = Compose();
    EXPECT_EQ(hub->AssetDelivery(), kept.get());
    EXPECT_THROW(hub->TransferPublicAssetLifetime(), std::logic_error);
    assets.ExpectedCatalogVersion = "another";
    EXPECT_NE(Compose()->AssetDelivery(), kept.get());
}

TEST_F(ServiceHubTest, AContextIsCurrentOnlyWhileItsAccountAndSessionAre) {
    CustomizationSessionCoordinator* coordinator = Compose()->Customization();
    Local::Account& account = servers->Accounts().Ready();
    const auto login = std::make_shared<LoginData>(account.profile);
    login->Token = servers->Accounts().IssueToken(account);
    login->LoginOk = true;
    addComponent<GameState>(stage->Scene())->CashUserData = login;
    EXPECT_FALSE(ResultsContext::ReadCurrent());

    const SessionPtr session = coordinator->BeginSession("realm", login->ID, login->Token);
    const ResultsContext context = ResultsContext::ReadCurrent().value();
    EXPECT_TRUE(context.IsCurrent());
    const auto asText = [](const QString& answer) { return answer; };
    EXPECT_TRUE(Await(context.Backend().Read("user-customizations/items/change-state", {}, asText)).IsSuccess());
    ASSERT_TRUE(Await(coordinator->EnsureReadyAsync(session)).IsSuccess());
    EXPECT_TRUE(Await(coordinator->BuyOrActivateAsync(session, 0, 41)).OperationSucceeded());

    login->Token = "newer";
    EXPECT_FALSE(context.IsCurrent());
    EXPECT_FALSE(ResultsContext::ReadCurrent());
    login->Token = context.Token;
    coordinator->BeginSession("realm", login->ID, login->Token);
    EXPECT_FALSE(context.IsCurrent());
    EXPECT_TRUE(ResultsContext::ReadCurrent());
}

} // namespace
} // namespace Dravelin
