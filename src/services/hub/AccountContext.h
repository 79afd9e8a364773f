#pragma once

#include "account/CustomizationSession.h"
#include "api/ApiOptions.h"
#include "api/UserBackend.h"
#include "settings/AccountMark.h"

#include <QPointer>

namespace Dravelin {

class AssetDeliveryService;
class ServiceHub;

/// What a newer feature needs to act for the signed-in account on one role of the backend. With the feature's own
/// client it is a `ClientContext`.
///
/// A feature reads it when it opens, and anew once it is no longer current. A task that gives `Ended()` to its `Scope`
/// need not ask `IsCurrent()` after a wait. Main thread only.
class AccountContext {
public:
    /// None unless an account is signed in, the live session is its own and the role has a client.
    template <class Context = AccountContext>
    static std::optional<Context> ReadFor(EndpointId endpoint) {
        const std::optional<AccountContext> account = Read(endpoint);
        return account ? std::optional<Context>(std::in_place, *account) : std::nullopt;
    }

    int UserId = 0;
    QString Token;
    SessionPtr Session;

    /// What the feature's client asks in the account's name.
    UserBackend Backend() const { return {m_transport, Token}; }
    /// None when delivery is not configured, or the hub is gone.
    AssetDeliveryService* Assets() const;
    /// The hub, the session and the sign-in are still those it was read from.
    bool IsCurrent() const;
    /// Cancelled, on any thread, when the account's session ends. `SessionEndWatch` tells it on the main thread.
    CancellationToken Ended() const { return Session->Ended(); }
    /// Finds and changes the account's record.
    AccountMark Account() const { return {UserId, Token}; }
    /// Reads the account's gems, type and avatar again, as after a reward or a purchase, and puts them into its record.
    /// False when they cannot be read, or others keep changing them meanwhile. Waits for its `GemTurn`.
    Task<bool> RefreshProfile(CancellationToken ct) const;

private:
    AccountContext() = default;
    static std::optional<AccountContext> Read(EndpointId endpoint);

    std::shared_ptr<IUserTransport> m_transport;
    QPointer<ServiceHub> m_hub;
};

/// The account with a feature's client, beside which it is declared:
///
///     using GuideContext = ClientContext<GuideClient, EndpointId::Main>;
template <class FeatureClient, EndpointId Role>
struct ClientContext : AccountContext {
    explicit ClientContext(const AccountContext& account) : AccountContext(account), Client(account.Backend()) {}
    static std::optional<ClientContext> ReadCurrent() { return ReadFor<ClientContext>(Role); }

    FeatureClient Client;
};

} // namespace Dravelin
