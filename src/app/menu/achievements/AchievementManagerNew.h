#pragma once

#include "media/achievements/AchievementItemUI.h"

namespace Dravelin {

/// Shows one group of the scene's milestones at a time.
class AchievementManagerNew : public Component {
    Q_OBJECT
    SCENE_INSTANCE(AchievementManagerNew, instance)
    /// The milestones, as a JSON list of `AchievementModel`.
    SETTING(QString, records, "[]")
    ELEMENT(contentParent)
    TEMPLATE(achievementTemplate)

public:
    QList<AchievementModel> Achievements;

    Q_INVOKABLE void BindAchivement() { Bind(0); }
    Q_INVOKABLE void Bind(int groupId);
    void ClearItems() { destroyChildren(contentParent); }
    static int GetProgressValue(const AchievementModel& ach);

protected:
    void OnCreated() override;
};

} // namespace Dravelin
