#include "media/achievements/AchievementItemUI.h"

namespace Dravelin {

QML_COMPONENT(AchievementItemUI)

void AchievementItemUI::Setup(const AchievementModel& m, int progress) {
    model = m;
    setText(txtTitle, m.Name);
    setText(txtDetails, m.DescriptionFa);
    setText(txtPrice, QString::number(m.GemReward));
    setValue(SliderProgress, "to", m.RequiredAmount);
    setNumber(SliderProgress, std::max(0, std::min(progress, m.RequiredAmount)));
    setPictureKey(deliveredIcon, m.IconKey);

    const bool isComplete = progress >= m.RequiredAmount;
    setShown(ToggleEnabled, isComplete);
    for (QQuickItem* whatIsLeft : {rootPrice, txtDetails, SliderProgress})
        setShown(whatIsLeft, !isComplete);
}

} // namespace Dravelin
