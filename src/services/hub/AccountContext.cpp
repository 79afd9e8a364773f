#include "services/hub/AccountContext.h"

#include "services/hub/ServiceHub.h"
#include "settings/GameState.h"

namespace Dravelin {

namespace {

/// The live session, when it belongs to the account that is signed in.
SessionPtr SignedInSession() {
    const SessionPtr session = CurrentAccountSession();
    const bool isSignedIn = session && AccountMark(session->UserId, session->Token).Find();
    return isSignedIn && ServiceHub::Instance->IsActive() && GameState::instance->IsActive() ? session : nullptr;
}

} // namespace

std::optional<AccountContext> AccountContext::Read(EndpointId endpoint) {
    const SessionPtr session = SignedInSession();
    if (!session || !ServiceHub::Instance->IsAvailable(endpoint))
        return std::nullopt;
    AccountContext context;
    context.UserId = session->UserId;
    context.Token = session->Token;
    context.Session = session;
    context.Transport = std::make_shared<ApiUserTransport>(ServiceHub::Instance->GetClient(endpoint));
    context.m_hub = ServiceHub::Instance;
    return context;
}

AssetDeliveryService* AccountContext::Assets() const {
    return m_hub ? m_hub->AssetDelivery() : nullptr;
}

bool AccountContext::IsCurrent() const {
    return Session == SignedInSession();
}

} // namespace Dravelin
