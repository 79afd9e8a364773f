#include "services/hub/ServiceHub.h"

#include "account/CustomizationSessionCoordinator.h"
#include "api/ApiClient.h"
#include "assets/AssetDeliveryService.h"
#include "assets/AssetEntryWarmup.h"
#include "assets/EngineAssetDeliveryBackend.h"
#include "core/Setting.h"
#include "engine/scene/Stage.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "settings/UiPreferences.h"

#include <QQuickWindow>

namespace Dravelin {

QML_COMPONENT(ServiceHub)

namespace {

AssetDeliveryOptions ActiveAssetOptions() {
    return AssetDeliveryOptions::ResolveForPlatform(Setting<AssetDeliveryOptions>(), AssetPlatform::Android);
}

QString CachedUsername() {
    const GameState* game = GameState::instance;
    return game && game->CashUserData ? game->CashUserData->Username : QString();
}

} // namespace

ServiceHub::ServiceHub() = default;
ServiceHub::~ServiceHub() = default;

ApiClient* ServiceHub::GetClient(EndpointId id) const {
    if (IsAvailable(id))
        return m_clients.at(id).get();
    Log::Error("ServiceHub",
               QString("سرویس '%1' در دسترس نیست (تعریف نشده یا تنظیماتش خراب بود).").arg(EndpointName(id)));
    return nullptr;
}

const ApiEndpoint* ServiceHub::EndpointConfiguration(EndpointId id) const {
    return Setting<ApiOptions>().FindEndpoint(id);
}

QString ServiceHub::GetUserToken() {
    return Dal::GetTokenDB();
}

Completion<> ServiceHub::FindHosts(CancellationToken token) const {
    const Completion<> mainSearch;
    if (!IsAvailable(EndpointId::Main))
        mainSearch.TrySet();
    for (const auto& [id, client] : m_clients) {
        const auto search = Share(client->GetServiceTokenAsync(token));
        if (id == EndpointId::Main)
            search.Then([mainSearch] { mainSearch.TrySet(); });
    }
    return mainSearch;
}

void ServiceHub::EndBackoff() const {
    for (const auto& [id, client] : m_clients)
        client->EndBackoff();
}

bool ServiceHub::IsAssetDeliveryEnabled() const {
    return Setting<AssetDeliveryOptions>().Enabled;
}

IAssetEntryWarmup* ServiceHub::AssetEntryWarmup() const {
    return dynamic_cast<IAssetEntryWarmup*>(assetEntryWarmup.data());
}

QString ServiceHub::PublicAssetIdentity() const {
    const AssetDeliveryOptions options = ActiveAssetOptions();
    return options.CatalogUrl + '\n' + options.ExpectedCatalogVersion + '\n' + options.ManifestAddress;
}

std::shared_ptr<AssetDeliveryService> ServiceHub::TransferPublicAssetLifetime() {
    if (!OwnsAssetDelivery())
        throw std::logic_error("Public asset lifetime is unavailable or already owned.");
    m_assetLifetimeTransferred = true;
    return m_assetDelivery;
}

void ServiceHub::OnCreated() {
    if (Instance != this)
        return destroy(this);
    if (IsAssetDeliveryEnabled())
        ComposeAssetDelivery();
    ComposeClients();
    if (IsAvailable(EndpointId::Main))
        m_customization = std::make_unique<CustomizationSessionCoordinator>(
            std::make_shared<ApiCustomizationItemsTransport>(Api()), CachedUsername);
    Stage::Current().Window()->installEventFilter(this);
}

bool ServiceHub::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::TouchBegin ||
        event->type() == QEvent::KeyPress)
        EndBackoff();
    return false;
}

void ServiceHub::OnHidden() {
    if (m_customization)
        m_customization->EndSession();
}

void ServiceHub::OnPaused(bool paused) {
    if (paused)
        DeviceUiPreferences::Save();
}

void ServiceHub::OnQuitting() {
    DeviceUiPreferences::Save();
}

void ServiceHub::OnLowMemory() {
    if (OwnsAssetDelivery())
        m_assetDelivery->TrimIdleCache(true);
}

void ServiceHub::OnDestroyed() {
    if (OwnsAssetDelivery())
        m_assetDelivery->Dispose();
    if (m_customization)
        m_customization->Dispose();
}

void ServiceHub::ComposeAssetDelivery() {
    try {
        m_assetDelivery = FindRetainedService(PublicAssetIdentity());
        m_assetLifetimeTransferred = m_assetDelivery != nullptr;
        if (!m_assetDelivery)
            m_assetDelivery = std::make_shared<AssetDeliveryService>(ActiveAssetOptions(),
                                                                     std::make_shared<EngineAssetDeliveryBackend>());
    } catch (const std::exception& error) {
        m_assetDeliveryConfigurationError = std::current_exception();
        Log::Error("AssetDelivery", QString("Configuration failed: %1. %2").arg(ErrorTypeName(error), error.what()));
    }
}

void ServiceHub::ComposeClients() {
    const ApiOptions& options = Setting<ApiOptions>();
    QString reason;
    if (!options.Validate(reason))
        return Log::Error("ServiceHub", "تنظیمات API معتبر نیست: " + reason);

    for (ApiEndpoint endpoint : options.endpoints) {
        if (!endpoint.enabled)
            continue;
        const QString name = EndpointName(endpoint.id);
        if (endpoint.hosts.removeIf([](const ApiHost& host) { return host.IsInTheClear(); }) > 0)
            Log::Error("ServiceHub", "Hosts of '" + name + "' without HTTPS are passed over.");
        if (endpoint.IsValid(reason)) {
            m_clients[endpoint.id] = std::make_shared<ApiClient>(endpoint, options, GetUserToken);
        } else if (endpoint.IsCritical()) {
            m_clients.clear();
            return Log::Error("ServiceHub", QString("سرویس حیاتی '%1' معتبر نیست: %2").arg(name, reason));
        } else {
            Log::Error("ServiceHub",
                       QString("سرویس '%1' رد شد: %2 — اپ بالا میآید ولی این بخش کار نمیکند.").arg(name, reason));
        }
    }
    for (const EndpointId id : {EndpointId::Clan, EndpointId::Social}) {
        if (!options.FindEndpoint(id))
            Log::Info("ServiceHub",
                      "The settings name no hosts for '" + EndpointName(id) + "', so its pages stay empty.");
    }
}

SessionPtr CurrentAccountSession() {
    const ServiceHub* hub = ServiceHub::Instance;
    return hub && hub->Customization() ? hub->Customization()->Session() : nullptr;
}

} // namespace Dravelin
