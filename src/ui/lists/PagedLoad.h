#pragma once

#include "core/Scope.h"

#include <QObject>

namespace Dravelin {

/// How the loading of a list stands that comes page by page. It lies beside the list's `RecordRows`; `ListFaces` and
/// `ListEnd` take it whole, and it asks for the page that they want. tests/example shows them together.
class PagedLoad : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool loading READ IsLoading NOTIFY changed)
    Q_PROPERTY(bool hasMore READ HasMore NOTIFY changed)
    Q_PROPERTY(bool canLoadMore READ CanLoadMore NOTIFY changed)
    Q_PROPERTY(QString status READ Status NOTIFY changed)
    Q_PROPERTY(bool canRetry READ CanRetry NOTIFY changed)

public:
    enum Part { First, Next };
    using Load = std::function<Task<>(Part)>;

    PagedLoad(const ScopeOwner* owner, Load load) : m_load(std::move(load)), m_scope(owner) {}

    bool IsLoading() const { return m_isLoading; }
    /// Another page follows those that are there.
    bool HasMore() const { return m_hasMore; }
    bool CanLoadMore() const { return m_hasMore && !m_isLoading && !m_canRetry; }
    /// What is being waited for, or why the list is empty or does not go on.
    const QString& Status() const { return m_status; }
    /// Something has not come, or may be out of date; `Retry` reads it.
    bool CanRetry() const { return m_canRetry; }

    /// Reads the list anew, from its beginning.
    Q_INVOKABLE void Refresh() { Forget(m_load(First)); }
    Q_INVOKABLE void LoadMore();
    /// Asks again for the page that has not come, or else for all anew.
    Q_INVOKABLE void Retry();

    /// Ends what is on its way.
    void End();
    /// Says how things stand; a failure is over.
    void Tell(const QString& status) { Set(m_isLoading, m_hasMore, status, false); }
    void Fail(const QString& status) { Set(m_isLoading, m_hasMore, status, true); }

signals:
    void changed();

protected:
    /// A load that is on its way. It has ended when this is gone.
    struct Running : Scope {
        explicit Running(const Scope& scope, Action end) : Scope(scope), m_end(scope.AtEnd(std::move(end))) {}

    private:
        decltype(std::declval<Scope>().AtEnd({})) m_end;
    };

    Running BeginLoad(Part part, CancellationToken ended);
    /// A page has come, and says whether another follows.
    void SetMore(bool hasMore);

private:
    void Set(bool isLoading, bool hasMore, const QString& status, bool canRetry);

    Load m_load;
    LoadScope m_scope;
    /// What `Retry` asks for.
    Part m_missing = First;
    bool m_isLoading = false;
    bool m_hasMore = false;
    QString m_status;
    bool m_canRetry = false;
};

/// `Cursor` is where a page begins.
template <class Cursor>
class PagesAfter : public PagedLoad {
public:
    using PagedLoad::PagedLoad;

    /// Takes the place of the load before. Throws OperationCancelled when the component is hidden or `ended` cancelled.
    [[nodiscard]] auto Begin(Part part, CancellationToken ended) {
        Running load = BeginLoad(part, std::move(ended));
        if (part == First)
            Continue({});
        return load;
    }
    /// Where the next page begins; none for the first.
    const std::optional<Cursor>& NextCursor() const { return m_next; }
    /// The page has come. Nothing follows the last one.
    void Continue(std::optional<Cursor> next) {
        m_next = std::move(next);
        SetMore(m_next.has_value());
    }
    /// As it was before the first load.
    void Clear() {
        End();
        Continue({});
        Tell({});
    }

private:
    std::optional<Cursor> m_next;
};

} // namespace Dravelin
