#include "app/menu/achievements/AchievementManagerNew.h"

#include "ui/lists/Rows.h"

namespace Dravelin {

QML_COMPONENT(AchievementManagerNew)

void AchievementManagerNew::Bind(int groupId) {
    if (servicePage)
        return servicePage->SelectGroup(groupId);
    ClearItems();
    for (const AchievementModel& milestone : std::as_const(Achievements))
        if (milestone.GroupId == groupId)
            AddRow<AchievementItemUI>(achievementTemplate, contentParent).Setup(milestone, GetProgressValue(milestone));
}

int AchievementManagerNew::GetProgressValue(const AchievementModel& ach) {
    switch (ach.InputType) {
    case AchievementInputType::PlayMinutes: return CachedAccount().PlayTime;
    case AchievementInputType::GodMinutes: return CachedAccount().PlayTimeGod;
    case AchievementInputType::WinCount: return CachedAccount().Win;
    case AchievementInputType::Assigned: return ach.RequiredAmount;
    default: return 0;
    }
}

} // namespace Dravelin
