#pragma once

#include "core/Cancellation.h"

namespace Dravelin {

/// Whose tasks wait in a `Scope`. Every component is one.
class ScopeOwner {
public:
    ScopeOwner(const ScopeOwner&) = delete;
    ScopeOwner& operator=(const ScopeOwner&) = delete;

protected:
    /// Begins hidden.
    ScopeOwner() { EndLoads(); }
    ~ScopeOwner() { EndScopes(); }

    void AdmitLoads() { m_hidden = {}; }
    void EndLoads() { std::stop_source(m_hidden).request_stop(); }
    void EndScopes() {
        EndLoads();
        std::stop_source(m_gone).request_stop();
    }

private:
    friend class Scope;
    friend class LoadScope;

    std::stop_source m_gone;
    std::stop_source m_hidden;
};

} // namespace Dravelin
