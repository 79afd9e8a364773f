#include "account/CustomizationSession.h"

#include "core/Log.h"

namespace Dravelin {

CustomizationSession::CustomizationSession(QString realm, int userId, QString token)
    : Realm(std::move(realm)), UserId(userId), Token(std::move(token)) {}

CustomizationSession::Registration CustomizationSession::RegisterEnded(std::function<void()> callback) const {
    if (!callback)
        throw std::invalid_argument("callback");
    // It runs a copy, so that the callback may release its own registration.
    return std::make_unique<CancellationRegistration>(
        Ended(), [callback = std::move(callback)] { RunGuarded("session end", std::function(callback)); });
}

} // namespace Dravelin
