#pragma once

#include "account/CustomizationSession.h"
#include "core/MainThread.h"

namespace Dravelin {

/// Tells a view, on the main thread, that an account session has ended, whichever thread ended it. Watching another
/// session, stopping or destroying the watch drops the notice, also one that is already on its way.
class SessionEndWatch {
public:
    void Watch(SessionPtr session, Action ended);
    void Stop() { m_watch.reset(); }

    /// None when nothing is watched.
    SessionPtr Session() const { return m_watch ? m_watch->session : nullptr; }
    bool IsLive() const { return m_watch && !m_watch->session->IsEnded(); }

private:
    struct Watched {
        SessionPtr session;
        Action ended;
        CustomizationSession::Registration registration;
    };

    std::shared_ptr<Watched> m_watch;
};

} // namespace Dravelin
