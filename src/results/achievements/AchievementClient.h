#pragma once

#include "protocol/records/PersonalAchievements.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Achievements {

/// The readers of the answers. Each throws a JsonError for one that breaks its contract.
namespace AchievementJson {
QList<PersonalAchievement> Catalog(const QString& text);
/// Accepts only the receipt of this user for this achievement.
AchievementReceipt Receipt(const QString& text, int user, int achievement);
/// The code by which the service says why it refused, or empty.
QString ErrorCode(const ApiError& error);
} // namespace AchievementJson

/// The signed-in player's achievements.
class AchievementClient {
public:
    explicit AchievementClient(const UserBackend& backend);

    Task<ApiResult<QList<PersonalAchievement>>> MineAsync(CancellationToken ct) const;
    /// Waits for its `GemTurn`. After a failure with `OperationMayHaveCompleted` the list tells what became of it.
    Task<ApiResult<AchievementReceipt>> ClaimAsync(int userId, int achievementId, CancellationToken ct) const;

private:
    UserBackend m_backend;
};

using AchievementContext = ClientContext<AchievementClient, EndpointId::Main>;

} // namespace Dravelin::Achievements
