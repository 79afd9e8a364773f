/*
 * Builds the twelve clan achievements once, on the first call, and hands out the same list
 * afterwards. Goals are in minutes and rise from stage to stage.
 */
#include "localserver/clans/ClanCatalogue.h"

namespace Dravelin::Local {

const QList<ClanAchievement>& ClanCatalogue() {
    static const QList<ClanAchievement> catalogue = [] {
        const std::pair<const char*, int> stages[] = {{"نخستین چراغ", 60},
                                                      {"دور هم", 300},
                                                      {"شب‌نشینان", 900},
                                                      {"پاتوق", 1800},
                                                      {"محلهٔ بیدار", 3000},
                                                      {"هم‌پیمانان", 4500},
                                                      {"برج دیده‌بان", 8000},
                                                      {"دروازهٔ شهر", 15'000},
                                                      {"شورای شب", 30'000},
                                                      {"دژ نقاب‌داران", 60'000},
                                                      {"پایتخت", 120'000},
                                                      {"افسانهٔ کلن‌ها", 250'000}};
        QList<ClanAchievement> all;
        // The position in the table gives the id, the code and the size of the rewards, so a row
        // inserted in the middle renumbers all that follow.
        for (int stage = 1; const auto& [title, minutes] : stages) {
            QList<ClanReward> rewards{{ClanReward::Diamonds, 100 * stage, "الماس"}};
            // Rewards add up rather than replace each other. Stage 3 gives 300 diamonds and 1
            // quota; stage 12, a multiple of three and also the last, gives 1200 diamonds, 4
            // quotas and the honour.
            if (stage % 3 == 0)
                rewards.append({ClanReward::Quotas, stage / 3, "سهمیه ویژه"});
            if (stage == std::ssize(stages))
                rewards.append({ClanReward::Honour, 1, "کلن افسانه‌ای"});
            all.append({.Id = stage,
                        .Code = QString("clan.minutes.%1").arg(stage),
                        .Title = title,
                        .Stage = stage,
                        .RequiredValue = minutes,
                        .Rewards = rewards});
            ++stage;
        }
        return all;
    }();
    return catalogue;
}

} // namespace Dravelin::Local
