#pragma once

#include "account/CustomizationSession.h"
#include "api/ApiOptions.h"
#include "core/Question.h"
#include "core/Task.h"
#include "engine/scene/Component.h"

namespace Dravelin {

class ApiClient;
class AssetDeliveryService;
class CustomizationSessionCoordinator;
class IAssetEntryWarmup;

/// Puts the newer services together, once, when the main scene is created: a client for each role of the backend from
/// `Setting<ApiOptions>()`, asset delivery from `Setting<AssetDeliveryOptions>()`, and the account's coordinator. A
/// service whose settings are unusable is absent, and the log says why. Hiding the hub ends the account's session.
class ServiceHub : public Component {
    Q_OBJECT
    SCENE_INSTANCE(ServiceHub, Instance)
    SETTING(QString, customizationRealm, "dravelin-main")
    REFERENCE(QObject, assetEntryWarmup)

public:
    /// The asset service of that `PublicAssetIdentity`, if one is kept alive beyond the scene.
    static inline Question<std::shared_ptr<AssetDeliveryService>(const QString&)> FindRetainedService;

    ServiceHub();
    ~ServiceHub() override;

    ApiClient* Api() const { return GetClient(EndpointId::Main); }
    /// Logs an error when the role has no client; `IsAvailable` asks quietly.
    ApiClient* GetClient(EndpointId id) const;
    bool IsAvailable(EndpointId id) const { return m_clients.contains(id); }
    const ApiEndpoint* EndpointConfiguration(EndpointId id) const;
    static QString GetUserToken();
    /// Chooses each role's host and reads its clock, which the first call to it would wait for. Gives the end of the
    /// main one's search.
    Completion<> FindHosts(CancellationToken token) const;
    /// What the player asks for tries the network at once. The pause after a failure is for what asks by itself.
    void EndBackoff() const;

    /// There is one exactly when there is a Main client.
    CustomizationSessionCoordinator* Customization() const { return m_customization.get(); }
    QString CustomizationRealm() const { return customizationRealm; }

    bool IsAssetDeliveryEnabled() const;
    AssetDeliveryService* AssetDelivery() const { return m_assetDelivery.get(); }
    std::exception_ptr AssetDeliveryConfigurationError() const { return m_assetDeliveryConfigurationError; }
    IAssetEntryWarmup* AssetEntryWarmup() const;
    /// Tells which catalogue an asset service delivers. Throws when the settings are unusable.
    QString PublicAssetIdentity() const;
    /// From then on the caller disposes and trims the asset service, and the hub does not. Throws the second time.
    std::shared_ptr<AssetDeliveryService> TransferPublicAssetLifetime();

protected:
    void OnCreated() override;
    void OnHidden() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override;
    void OnLowMemory() override;
    void OnDestroyed() override;

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void ComposeAssetDelivery();
    void ComposeClients();
    bool OwnsAssetDelivery() const { return m_assetDelivery && !m_assetLifetimeTransferred; }

    std::map<EndpointId, std::shared_ptr<ApiClient>> m_clients;
    std::unique_ptr<CustomizationSessionCoordinator> m_customization;
    std::shared_ptr<AssetDeliveryService> m_assetDelivery;
    std::exception_ptr m_assetDeliveryConfigurationError;
    bool m_assetLifetimeTransferred = false;
};

/// The live session of the hub's account, or none.
SessionPtr CurrentAccountSession();

} // namespace Dravelin
