#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Writes the signed-in account on the profile page whenever UIManager::BindMainUIText asks for it.
class ProfilePresenter : public Component {
    Q_OBJECT
    ELEMENT(txtProfileUsername)
    ELEMENT(txtProfileUserType)
    ELEMENT(txtProfileCode)
    ELEMENT(txtProfileCup)
    ELEMENT(txtProfileWinPrecent)
    ELEMENT(txtProfileMatchCount)
    ELEMENT(txtProfileWin)
    ELEMENT(txtProfileLoose)
    ELEMENT(txtProfilePlayTime)
    ELEMENT(txtProfileRefralCount)
    ELEMENT(txtProfileWinDeraz)
    ELEMENT(txtProfileLooseDeraz)
    ELEMENT(txtProfileWinCity)
    ELEMENT(txtProfileLooseCity)
    ELEMENT(txtProfileWinMostaghel)
    ELEMENT(txtProfileLooseMostaghel)
    ELEMENT(txtProfileGodCount)
    ELEMENT(txtProfileGodPlayTime)

protected:
    void OnCreated() override;

private:
    void Bind();
};

} // namespace Dravelin
