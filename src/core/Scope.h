#pragma once

#include "core/ScopeOwner.h"
#include "core/Task.h"

#include <QScopeGuard>

namespace Dravelin {

/// Waits for an answer that may come when nobody wants it any more. `co_await scope(task)` gives the task's result, or
/// throws OperationCancelled once the scope is over. After it, then, the component exists, the account is signed in and
/// nothing needs to be asked again.
///
/// A load is over when its component is hidden, or when the next load of its kind begins:
///
///     const Scope load = m_load.Begin(account.Ended());            // the member `LoadScope m_load{this}`
///     Show(co_await load(account.Client.PageAsync(1, load.Token())));
///
/// A change (a purchase, a claim, a sent message) goes on while its component is hidden:
///
///     const Scope claim(this, account.Ended());
///     Show(co_await claim(account.Client.ClaimAsync(id)));
///
/// What the component shows meanwhile is reset by the scope:
///
///     Publish(claiming, true);
///     const auto reset = claim.AtEnd([this] { Publish(claiming, false); });
///
/// Both stand in a `Task` that is started with `Forget`, which takes the OperationCancelled. Pass `{}` for `ended`
/// where no account matters. A scope that would be over from the start throws in its first line, before anything is
/// sent. A block that catches std::exception gets OperationCancelled too: begin it with `scope.ThrowIfOver()`.
///
/// Work that was given up goes on, perhaps longer than the component and all that it holds. So a client's call uses no
/// member of its client after a wait: its coroutine is static and takes what it needs by value.
///
/// Copies are the same scope: hand one by value to a task that does a part of the work. Main thread only, but `ended`
/// may be cancelled on any.
class Scope {
public:
    /// Over when `owner` is destroyed or `ended` is cancelled.
    Scope(const ScopeOwner* owner, CancellationToken ended)
        : Scope(owner->m_gone.get_token(), {owner->m_gone.get_token(), std::move(ended)}) {}

    /// Give the work the scope's token if it should end with the scope, as a load should.
    template <class T>
    auto operator()(Task<T> task) const {
        return WaitOrCancel(Share(std::move(task)), Token());
    }
    template <class T>
    auto operator()(Completion<T> outcome) const {
        return WaitOrCancel(std::move(outcome), Token());
    }

    /// Cancelled when the scope is over.
    CancellationToken Token() const { return m_state->over.Token(); }
    bool IsOver() const { return m_state->over.IsCancelled(); }
    void ThrowIfOver() const { ThrowIfCancelled(Token()); }

    /// Runs `action` when the result goes out of scope, however the task ends; but not once the component is gone, or
    /// when a newer load has taken over what the action would reset.
    [[nodiscard]] auto AtEnd(Action action) const {
        return qScopeGuard([state = m_state, action = std::move(action)] {
            if (!state->isReplaced && !state->gone.stop_requested())
                action();
        });
    }

private:
    friend class LoadScope;

    struct State {
        CancellationSource over;
        CancellationToken gone;
        bool isReplaced = false;
    };

    Scope(CancellationToken gone, std::initializer_list<CancellationToken> ends)
        : m_state(std::make_shared<State>(CancellationSource::LinkedTo(ends), std::move(gone))) {
        ThrowIfOver();
    }

    std::shared_ptr<State> m_state;
};

/// The scope of loads of which only the latest counts. A member of the component that loads.
class LoadScope {
public:
    /// Without an owner, loads end only by this object.
    explicit LoadScope(const ScopeOwner* owner = nullptr) : m_owner(owner) {}
    LoadScope(const LoadScope&) = delete;
    LoadScope& operator=(const LoadScope&) = delete;
    ~LoadScope() { Replace(); }

    /// Ends the load before it. The new one is over when the owner is hidden or destroyed, or `ended` is cancelled.
    Scope Begin(CancellationToken ended) {
        End();
        const CancellationToken gone = m_owner ? m_owner->m_gone.get_token() : CancellationToken();
        const CancellationToken hidden = m_owner ? m_owner->m_hidden.get_token() : CancellationToken();
        Scope next(gone, {gone, hidden, std::move(ended)});
        Replace();
        m_current = next.m_state;
        return next;
    }

    void End() {
        if (const auto current = m_current.lock())
            current->over.Cancel();
    }

private:
    void Replace() {
        if (const auto current = m_current.lock())
            current->isReplaced = true;
        End();
    }

    const ScopeOwner* m_owner;
    std::weak_ptr<Scope::State> m_current;
};

} // namespace Dravelin
