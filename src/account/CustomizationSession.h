#pragma once

#include "core/Cancellation.h"

#include <QString>

namespace Dravelin {

/// One signed-in stay of an account, which the newer features bind their work to. The coordinator begins and ends it;
/// sessions are told apart by identity. Any thread may use it.
class CustomizationSession {
public:
    /// Releasing it withdraws the callback.
    using Registration = std::unique_ptr<CancellationRegistration>;

    CustomizationSession(QString realm, int userId, QString token);

    const QString Realm;
    const int UserId;
    const QString Token;

    bool IsEnded() const { return m_ended.IsCancelled(); }
    /// Cancelled when the session ends.
    CancellationToken Ended() const { return m_ended.Token(); }
    /// Runs `callback` once, on the thread that ends the session; at once when it has ended already.
    [[nodiscard]] Registration RegisterEnded(std::function<void()> callback) const;

private:
    friend class CustomizationSessionCoordinator;

    CancellationSource m_ended;
};

using SessionPtr = std::shared_ptr<CustomizationSession>;

} // namespace Dravelin
