#pragma once

#include "app/menu/badges/PanelAchivementBinder.h"
#include "social/profile/PublicProfileDecorations.h"

namespace Dravelin {

/// The card with what anybody may see of a player. It lies over the menu and the rooms.
class ProfileUsersGame : public Component {
    Q_OBJECT
    ELEMENT(deliveredAvatar)
    ELEMENT(txtProfileDisplayname)
    ELEMENT(txtProfileUserType)
    ELEMENT(txtRefralCode)
    ELEMENT(txtProfileMatchCount)
    ELEMENT(txtProfileWin)
    ELEMENT(txtProfilePlayTime)
    ELEMENT(txtProfileRefralCount)
    ELEMENT(txtProfileWinDeraz)
    ELEMENT(txtProfileWinCity)
    ELEMENT(txtProfileWinMostaghel)
    ELEMENT(txtGodCount)
    ELEMENT(txtPlayTimeGod)
    ELEMENT(txtDisconnectCount)
    ELEMENT(txtErrorGamePlay)
    ELEMENT(txtErrorbehaviour)
    REFERENCE(Dravelin::PanelAchivementBinder, achivementBinder)
    REFERENCE(Dravelin::Social::PublicProfileDecorations, decorations)
    SHOWN_VALUE(int, userId, 0)

public:
    /// Shows the card and fills it.
    Q_INVOKABLE void Bind(const Dravelin::UserProfileAchivement& data);

signals:
    /// The card stands for another player, or is opened anew.
    void bound();
};

} // namespace Dravelin
