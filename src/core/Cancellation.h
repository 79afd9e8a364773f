#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <stop_token>
#include <vector>

namespace Dravelin {

/// The empty token is never cancelled. Ask it with stop_requested().
using CancellationToken = std::stop_token;

/// Runs its action when the token is cancelled, on the cancelling thread (at once if it already is), unless it was
/// destroyed before.
using CancellationRegistration = std::stop_callback<std::function<void()>>;

struct OperationCancelled : std::runtime_error {
    OperationCancelled() : std::runtime_error("The operation was cancelled.") {}
};

inline void ThrowIfCancelled(const CancellationToken& token) {
    if (token.stop_requested())
        throw OperationCancelled();
}

/// May be cancelled from any thread and more than once. Releasing or replacing it never cancels, and ends its link to
/// its parents: whoever waits must keep it.
class CancellationSource {
public:
    CancellationSource() = default;
    CancellationSource(CancellationSource&&) = default;
    CancellationSource& operator=(CancellationSource&&) = default;

    /// A source that is also cancelled when one of `parents` is.
    static CancellationSource LinkedTo(std::initializer_list<CancellationToken> parents) {
        CancellationSource linked;
        for (const CancellationToken& parent : parents)
            linked.m_links.push_back(std::make_unique<CancellationRegistration>(
                parent, [source = linked.m_source] { std::stop_source(source).request_stop(); }));
        return linked;
    }

    /// Works on a copy, since a registered action may destroy this source.
    void Cancel() const { std::stop_source(m_source).request_stop(); }
    bool IsCancelled() const { return m_source.stop_requested(); }
    CancellationToken Token() const { return m_source.get_token(); }

private:
    std::stop_source m_source;
    std::vector<std::unique_ptr<CancellationRegistration>> m_links;
};

} // namespace Dravelin
