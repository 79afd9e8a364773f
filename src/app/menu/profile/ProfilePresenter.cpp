#include "app/menu/profile/ProfilePresenter.h"

#include "app/menu/common/AccountTexts.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {

QML_COMPONENT(ProfilePresenter)

using namespace AccountTexts;

void ProfilePresenter::OnCreated() {
    connect(UIManager::instance, &UIManager::mainTextsChanged, this, &ProfilePresenter::Bind);
    Bind();
}

void ProfilePresenter::Bind() {
    const auto& account = GameState::instance->CashUserData;
    if (!account)
        return;
    setText(UIManager::instance->txtProfileDisplayname, account->DisplayName);
    setText(txtProfileUsername, account->Username);
    setText(txtProfileUserType, TextValueBinder::GetTextValue(TopicLanguage::UserType, account->AccType));
    setText(txtProfileCode, PublicCode(account->ID));

    const qint64 games = qint64(account->Win) + account->Loose;
    const float winPercent = games == 0 ? 0 : float(account->Win) / float(games) * 100;
    setText(txtProfileCup, QString::number(account->Cup));
    setText(txtProfileWin, QString::number(account->Win));
    setText(txtProfileLoose, QString::number(account->Loose));
    setText(txtProfileMatchCount, QString::number(games));
    setText(txtProfileWinPrecent, QString::number(std::lround(winPercent)) + '%');
    setText(txtProfilePlayTime, Minutes(account->PlayTime));
    setText(txtProfileRefralCount, People(account->RefralCount));

    setText(txtProfileWinDeraz, Games(account->WinDeraz));
    setText(txtProfileLooseDeraz, Games(account->LooseDeraz));
    setText(txtProfileWinCity, Games(account->WinCity));
    setText(txtProfileLooseCity, Games(account->LooseCity));
    setText(txtProfileWinMostaghel, Games(account->WinMostaghel));
    setText(txtProfileLooseMostaghel, Games(account->LooseMostaghel));
    setText(txtProfileGodCount, Games(account->GodCount));
    setText(txtProfileGodPlayTime, Minutes(account->PlayTimeGod));
}

} // namespace Dravelin
