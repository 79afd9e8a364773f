#pragma once

#include "account/CustomizationItemsTransport.h"
#include "account/CustomizationSession.h"
#include "account/MemoryOwnershipView.h"

#include <QObject>

#include <mutex>

namespace Dravelin {

enum class CustomizationLoadState { SignedOut = 0, NotLoaded = 1, Loading = 2, Ready = 3, Failed = 4 };

struct ShopChangeResult {
    /// None when the server made the change.
    std::optional<ApiError> OperationError;
    /// None when the owned items were read again afterwards, or did not need to be.
    std::optional<ApiError> RefreshError;
    std::optional<int> ConfirmedGem;
    std::optional<int> ConfirmedAvatar;
    std::optional<qint64> SyncVersion;

    bool OperationSucceeded() const { return !OperationError; }
    bool OwnershipReady() const { return !RefreshError; }
};

/// Holds the account's session and what it owns, and makes one change at a time. Nothing that comes back for a session
/// that has ended changes anything. Owned by `ServiceHub`. `Session` and `IsCurrent` may be asked from any thread; the
/// rest belongs to the main thread.
class CustomizationSessionCoordinator : public QObject {
    Q_OBJECT

public:
    /// `username` gives the signed-in name, which a purchase has to carry.
    explicit CustomizationSessionCoordinator(
        std::shared_ptr<ICustomizationItemsTransport> transport,
        std::function<QString()> username = [] { return QString(); });
    ~CustomizationSessionCoordinator() override;

    /// Ends the session before it. Throws after `Dispose`.
    SessionPtr BeginSession(const QString& realm, int userId, const QString& token);
    /// The session's end callbacks run inside this call, and already find the coordinator signed out.
    void EndSession();
    void Dispose();

    SessionPtr Session() const;
    bool IsCurrent(const SessionPtr& session) const { return session && session == Session(); }
    CustomizationLoadState State() const { return m_state; }

    /// Starts or joins the one load of the owned items; after a failure it tries again.
    Task<ApiResult<bool>> EnsureReadyAsync(SessionPtr session);
    /// Reads the owned items again after they were changed by another way than this class. The old ones count until the
    /// new ones have come, and stay when that fails.
    Task<ApiResult<bool>> RefreshAsync(SessionPtr session);
    ApiResult<MemoryOwnershipView> Read(const SessionPtr& session) const;

    /// Buys the item and puts it on, or only puts it on when it is owned. Whatever the server answers, the owned items
    /// are then read again; `token` gives up waiting for the answer, not that reading.
    Task<ShopChangeResult> BuyOrActivateAsync(SessionPtr session, int group, int item, CancellationToken token = {});
    Task<ShopChangeResult> SetOwnedActiveAsync(SessionPtr session, int group, int item, bool active,
                                               CancellationToken token = {});

signals:
    /// `syncVersion` is 0 when the server told none.
    void AppearanceCommitted(const Dravelin::SessionPtr& session, qint64 syncVersion);

private:
    struct Change {
        int group;
        int item;
        bool active;
        bool isPurchase;
    };

    Task<ShopChangeResult> ChangeAsync(SessionPtr session, Change change, CancellationToken token);
    std::optional<ApiError> Refusal(const SessionPtr& session, const Change& change,
                                    const CancellationToken& token) const;
    Task<> LoadAsync(SessionPtr session);
    void BeginLoading();
    void FinishLoading(ApiResult<std::shared_ptr<OwnedItems>> loaded);
    void RevokeItems();

    const std::shared_ptr<ICustomizationItemsTransport> m_transport;
    const std::function<QString()> m_username;
    mutable std::mutex m_sessionMutex;
    SessionPtr m_session;
    CustomizationLoadState m_state = CustomizationLoadState::SignedOut;
    std::shared_ptr<OwnedItems> m_items;
    std::optional<ApiError> m_lastError;
    /// The outcome of the running load, or of the running change's reading.
    Completion<ApiResult<bool>> m_load;
    /// Moves on with every reading of the items, so that an earlier refresh yields to it.
    quint64 m_reading = 0;
    bool m_isChanging = false;
    bool m_isDisposed = false;
};

} // namespace Dravelin
