#include "services/hub/ResultsContext.h"

#include "account/CustomizationSessionCoordinator.h"
#include "services/hub/ServiceHub.h"
#include "settings/GameState.h"

namespace Dravelin {

namespace {

/// The live session, when it belongs to the account that is signed in.
SessionPtr SignedInSession() {
    const ServiceHub* hub = ServiceHub::Instance;
    const GameState* game = GameState::instance;
    if (!hub || !hub->Customization() || !game || !game->IsActive())
        return nullptr;
    const SessionPtr session = hub->Customization()->Session();
    const auto account = session ? game->AccountIfStill(session->UserId, session->Token) : nullptr;
    return account && account->LoginOk ? session : nullptr;
}

} // namespace

std::optional<ResultsContext> ResultsContext::ReadCurrent() {
    const SessionPtr session = SignedInSession();
    if (!session)
        return std::nullopt;
    ResultsContext context;
    context.UserId = session->UserId;
    context.Token = session->Token;
    context.Session = session;
    context.Transport = std::make_shared<ApiCustomizationItemsTransport>(ServiceHub::Instance->Api());
    context.m_hub = ServiceHub::Instance;
    return context;
}

AssetDeliveryService* ResultsContext::Assets() const {
    return m_hub ? m_hub->AssetDelivery() : nullptr;
}

bool ResultsContext::IsCurrent() const {
    return Session == SignedInSession();
}

} // namespace Dravelin
