#pragma once

#include "protocol/records/Achievements.h"
#include "services/lists/RemotePage.h"

namespace Dravelin {

/// One rewarded achievement: how far the player has come, and the button that collects its gems.
class AchivementUI : public Component {
    Q_OBJECT
    ELEMENT(txtName)
    ELEMENT(txtCounts)
    ELEMENT(txtAward)
    ELEMENT(btnGetAward)
    ELEMENT(slider)
    ELEMENT(imgUsed)

public:
    int ID = 0;

    void BindUI(const AchivementModel& model);
    Q_INVOKABLE void GetAward();

protected:
    void OnCreated() override;

private:
    void ShowProgress();

    int m_total = 0;
    int m_award = 0;
};

/// Fills the list of rewarded achievements, and brings the account up to date on the way.
class RewardList : public RemotePage {
    Q_OBJECT
    TEMPLATE(templateAchivemnt)
    ELEMENT(parentAchivemnt)

public:
    Q_INVOKABLE void BindAchivementOld();

protected:
    void OnHidden() override;

private:
    bool Draw(const std::optional<AchivementModelBaseData>& reply);
};

} // namespace Dravelin
