#include "app/menu/achievements/RewardList.h"

#include "app/menu/achievements/AchivementManager.h"
#include "services/legacy/MorvaneService.h"
#include "ui/Toast.h"
#include "ui/lists/Rows.h"

namespace Dravelin {

QML_COMPONENT(AchivementUI)
QML_COMPONENT(RewardList)

void AchivementUI::OnCreated() {
    connect(AchivementManager::instance, &AchivementManager::updated, this, &AchivementUI::ShowProgress);
}

void AchivementUI::BindUI(const AchivementModel& model) {
    ID = model.id;
    m_total = model.total;
    m_award = model.award;
    setText(txtName, model.name);
    setText(txtAward, QString::number(model.award));
    ShowProgress();
}

void AchivementUI::ShowProgress() {
    const AchivementModel* entry = AchivementManager::instance->Find(ID);
    const int progress = std::min(m_total, entry ? entry->curent : 0);
    const bool isReached = progress >= m_total;
    const bool isUsed = entry && entry->isUsed;
    setText(txtCounts, QString("%1/%2").arg(progress).arg(m_total));
    setNumber(slider, m_total > 0 ? double(progress) / m_total : 1);
    setShown(btnGetAward, isReached && !isUsed);
    setShown(imgUsed, isReached && isUsed);
}

void AchivementUI::GetAward() {
    // The gems are credited even when the row is gone by then.
    MorvaneService::instance->UpdateAchivementNew(
        ID, [id = ID, award = m_award, owner = AccountMark()](bool isGranted) {
            if (!isGranted || !owner.Find())
                return;
            if (AchivementModel* entry = AchivementManager::instance->Find(id))
                entry->isUsed = true;
            owner.Change([award](LoginData& account) {
                if (const qint64 total = qint64(account.Gem) + award; std::in_range<int>(total))
                    account.Gem = int(total);
            });
            Toast::Instance->ShowToast("جایزه را دریافت کردید", 3, true);
        });
}

void RewardList::BindAchivementOld() {
    if (!MorvaneService::CheckInternetConnection()) {
        Toast::Show("خطا در دسترسی به اینترنت!");
        destroyChildren(parentAchivemnt);
        return SetOutcome(false);
    }
    MorvaneService::instance->getAchivementBaseData(CachedAccount().Token, CachedAccount().Username,
                                                    Reading([this](const auto& reply) { return Draw(reply); }));
}

void RewardList::OnHidden() {
    RemotePage::OnHidden();
    destroyChildren(parentAchivemnt);
}

bool RewardList::Draw(const std::optional<AchivementModelBaseData>& reply) {
    destroyChildren(parentAchivemnt);
    if (!reply || !AccountMark().Renew(reply->loginData)) {
        Toast::Show("ارتباط اینترنتی شما برقرار نیست؛ خطا در بروزرسانی اطلاعات بازی!");
        return false;
    }
    AchivementManager::instance->Define(reply->achivements);
    for (const AchivementModel& achievement : reply->achivements)
        if (achievement.enable)
            AddRow<AchivementUI>(templateAchivemnt, parentAchivemnt).BindUI(achievement);
    return true;
}

} // namespace Dravelin
