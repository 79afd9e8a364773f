#pragma once

#include "core/Scope.h"

#include <QObject>

namespace Dravelin {

/// How the loading of a list stands that comes page by page. It lies beside the list's `RecordRows`; `ListFaces` and
/// `ListEnd` take it whole, and it asks for the page that they want:
///
///     Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
///     PagesAfter<qint64> m_pages{this, [this](auto part) { return Load(part); }};
///
///     Task<> FriendsPage::Load(PagedLoad::Part part) {
///         const auto load = m_pages.Begin(part, account.Ended());
///         if (part == PagedLoad::First)
///             m_friends.Set({});
///         const auto page = co_await load(account.Client.PageAsync(m_pages.NextCursor(), load.Token()));
///         if (page.IsFailure())
///             co_return m_pages.Fail(ErrorText(page.Error()));
///         m_friends.Append(page.Value().Items);
///         m_pages.Continue(page.Value().Next);
///     }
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
    /// Why the list is empty or does not go on.
    const QString& Status() const { return m_status; }
    /// The last load has failed, and may be tried again.
    bool CanRetry() const { return m_canRetry; }

    /// Reads the list anew, from its beginning.
    Q_INVOKABLE void Refresh() { Forget(m_load(First)); }
    Q_INVOKABLE void LoadMore();
    /// Asks again for the page that has failed.
    Q_INVOKABLE void Retry();

    /// Ends what is on its way.
    void End();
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
    void SetMore(bool hasMore) { Set(m_isLoading, hasMore, m_status, m_canRetry); }

private:
    void Set(bool isLoading, bool hasMore, const QString& status, bool canRetry);

    Load m_load;
    LoadScope m_scope;
    Part m_part = First;
    bool m_isLoading = false;
    bool m_hasMore = false;
    QString m_status;
    bool m_canRetry = false;
};

/// `Cursor` is where a page begins; a new one stands for the first.
template <class Cursor>
class PagesAfter : public PagedLoad {
public:
    using PagedLoad::PagedLoad;

    /// Takes the place of the load before. Throws OperationCancelled when the component is hidden or `ended` cancelled.
    [[nodiscard]] auto Begin(Part part, CancellationToken ended) {
        if (part == First)
            Continue({});
        return BeginLoad(part, std::move(ended));
    }
    /// Where the next page begins; a new one for the first.
    const Cursor& NextCursor() const { return m_cursor; }
    /// Nothing follows the last page.
    void Continue(const std::optional<Cursor>& next) {
        m_cursor = next.value_or(Cursor());
        SetMore(next.has_value());
    }
    /// As it was before the first load.
    void Clear() {
        End();
        Continue({});
        Tell({});
    }

private:
    Cursor m_cursor{};
};

} // namespace Dravelin
