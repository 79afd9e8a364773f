#include "account/SessionEndWatch.h"

namespace Dravelin {

void SessionEndWatch::Watch(SessionPtr session, Action ended) {
    m_watch = std::make_shared<Watched>(session, std::move(ended));
    m_watch->registration = session->RegisterEnded([watch = std::weak_ptr(m_watch)] {
        MainThread::Post([watch] {
            if (const auto current = watch.lock())
                current->ended();
        });
    });
}

} // namespace Dravelin
