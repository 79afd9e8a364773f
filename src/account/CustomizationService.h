#pragma once

#include "account/CustomizationSession.h"
#include "account/OwnedItems.h"
#include "api/UserBackend.h"

namespace Dravelin {

/// The gems and the profile avatar as the server has them after a change.
struct ConfirmedProfile {
    int Gem = 0;
    int Avatar = 0;
};

/// The backend's calls about one session's own items, with their answers checked. It keeps nothing; its owner keeps it
/// alive until its tasks have ended. A failed change tells in `OperationMayHaveCompleted` whether that is certain.
class CustomizationService {
public:
    static constexpr int PageSize = 200;
    static constexpr int MaxItems = 100'000;

    CustomizationService(const UserBackend& backend, SessionPtr session);

    Task<ApiResult<std::shared_ptr<OwnedItems>>> LoadOwnedItemsAsync() const;
    Task<ApiResult<bool>> BuyAsync(QString username, int group, int item, CancellationToken token) const;
    Task<ApiResult<bool>> SetActiveAsync(int group, int item, bool active, CancellationToken token) const;
    Task<ApiResult<ConfirmedProfile>> ReadChangeStateAsync(int group, int item) const;

private:
    UserBackend m_backend;
    SessionPtr m_session;
};

ApiError SessionChangedError();

} // namespace Dravelin
