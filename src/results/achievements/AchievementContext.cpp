#include "results/achievements/AchievementContext.h"

#include "api/GemTurn.h"
#include "services/legacy/MorvaneService.h"

namespace Dravelin::Achievements {

namespace {

Task<bool> Refresh(AchievementContext context, CancellationToken ct) {
    // Another call may be changing the gems, and this would bring back those of before.
    const GemTurn turn = co_await NextGemTurn();
    const AccountMark account = context.Account();
    constexpr int attempts = 2;
    for (int attempt = 0; attempt < attempts && context.IsCurrent(); ++attempt) {
        const auto before = account.Find();
        const int gems = before->Gem;
        const int type = before->AccType;
        const ApiResult<AchievementProfile> fresh =
            co_await context.Client.ProfileAsync(context.Token, before->Username, context.UserId, ct);
        if (!context.IsCurrent())
            break;
        if (fresh.IsFailure()) {
            // Whoever has asked may not ask again.
            MorvaneService::instance->RefreshBalance();
            break;
        }
        const auto now = account.Find();
        if (now->Gem == gems && now->AccType == type)
            co_return account.Change([&](LoginData& record) {
                record.Gem = fresh.Value().Gem;
                record.AccType = fresh.Value().AccType;
            });
    }
    co_return false;
}

} // namespace

Task<bool> AchievementContext::RefreshProfile(CancellationToken ct) const {
    return Refresh(*this, ct);
}

} // namespace Dravelin::Achievements
