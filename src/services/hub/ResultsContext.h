#pragma once

#include "account/CustomizationItemsTransport.h"
#include "account/CustomizationSession.h"

#include <QPointer>

namespace Dravelin {

class AssetDeliveryService;
class ServiceHub;

/// What a newer feature needs to act for the signed-in account on the Main endpoint. A feature reads one when it
/// starts something, and drops whatever comes back once that context is no longer current. Main thread only.
class ResultsContext {
public:
    /// None unless an account is signed in, the live session is its own and the Main endpoint is there.
    static std::optional<ResultsContext> ReadCurrent();

    int UserId = 0;
    QString Token;
    SessionPtr Session;
    std::shared_ptr<ICustomizationItemsTransport> Transport;

    /// None when delivery is off, or the hub is gone.
    AssetDeliveryService* Assets() const;
    /// The hub, the session and the sign-in are still those it was read from.
    bool IsCurrent() const;

private:
    ResultsContext() = default;

    QPointer<ServiceHub> m_hub;
};

} // namespace Dravelin
