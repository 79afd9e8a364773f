#pragma once

#include "api/UserTransport.h"
#include "protocol/records/PersonalAchievements.h"

namespace Dravelin::Achievements {

/// What a claim may have changed of the account.
struct AchievementProfile {
    int UserId = 0;
    int Gem = 0;
    int AccType = 0;
};

/// The readers of the answers. Each throws a JsonError for one that breaks its contract.
namespace AchievementJson {
QList<PersonalAchievement> Catalog(const QString& text);
/// Accepts only the receipt of this user for this achievement.
AchievementReceipt Receipt(const QString& text, int user, int achievement);
/// Accepts only the profile of this user.
AchievementProfile Profile(const QString& text, int user);
/// By which the service says why it refused, or empty.
QString ErrorCode(const ApiError& error);
} // namespace AchievementJson

/// The signed-in player's achievements. No call throws, and none repeats what it sent.
class AchievementClient {
public:
    explicit AchievementClient(std::shared_ptr<IUserTransport> transport) : m_transport(std::move(transport)) {}

    Task<ApiResult<QList<PersonalAchievement>>> MineAsync(QString token, CancellationToken ct) const;
    /// Waits for its `GemTurn`. After a failure with `OperationMayHaveCompleted` the list tells what became of it.
    Task<ApiResult<AchievementReceipt>> ClaimAsync(QString token, int userId, int achievementId,
                                                   CancellationToken ct) const;
    Task<ApiResult<AchievementProfile>> ProfileAsync(QString token, QString username, int userId,
                                                     CancellationToken ct) const;

private:
    std::shared_ptr<IUserTransport> m_transport;
};

} // namespace Dravelin::Achievements
