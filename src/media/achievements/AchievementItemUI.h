#pragma once

#include "core/Record.h"
#include "engine/scene/Component.h"

namespace Dravelin {

enum class AchievementRewardType { Diamond, SpecialAccess };
enum class AchievementInputType { PlayMinutes, GodMinutes, WinCount, Assigned, PlayMinutesAndGodMinutes };

/// A milestone, which one of the account's own counters reaches.
struct AchievementModel {
    int Id = 0;
    int GroupId = 0;
    int ItemId = 0;
    AchievementRewardType RewardType = AchievementRewardType::Diamond;
    AchievementInputType InputType = AchievementInputType::PlayMinutes;
    QString Name;
    QString DescriptionFa;
    int RewardAmount = 0;
    int RequiredAmount = 0;
    QString IconKey;
    bool IsActivated = false;
    int GemReward = 0;

    RECORD(Id, GroupId, ItemId, RewardType, InputType, Name, DescriptionFa, RewardAmount, RequiredAmount, IconKey,
           IsActivated, GemReward)
};

/// One milestone: what is left to do, or the mark that it is done.
class AchievementItemUI : public Component {
    Q_OBJECT
    REFERENCE(QObject, deliveredIcon)
    ELEMENT(txtTitle)
    ELEMENT(txtDetails)
    ELEMENT(txtPrice)
    ELEMENT(rootPrice)
    ELEMENT_AS(sliderProgress, SliderProgress)
    ELEMENT_AS(toggleEnabled, ToggleEnabled)

public:
    AchievementModel model;

    void Setup(const AchievementModel& m, int progress);
};

} // namespace Dravelin
