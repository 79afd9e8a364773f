#pragma once

#include "media/achievements/AchievementItemUI.h"
#include "results/achievements/HomeAchievementsController.h"

namespace Dravelin {

/// Shows one group at a time: of what `servicePage` lists, or else of the scene's own milestones.
class AchievementManagerNew : public Component {
    Q_OBJECT
    SCENE_INSTANCE(AchievementManagerNew, instance)
    /// The milestones, as a JSON list of `AchievementModel`.
    SETTING(QString, records, "[]")
    ELEMENT(contentParent)
    TEMPLATE(achievementTemplate)
    REFERENCE(Dravelin::Achievements::HomeAchievementsController, servicePage)

public:
    QList<AchievementModel> Achievements;

    Q_INVOKABLE void BindAchivement() { Bind(0); }
    Q_INVOKABLE void Bind(int groupId);
    void ClearItems() { destroyChildren(contentParent); }
    static int GetProgressValue(const AchievementModel& ach);

protected:
    void OnCreated() override { Achievements = FromJson<QList<AchievementModel>>(ParseJson(records.toUtf8())); }
};

} // namespace Dravelin
