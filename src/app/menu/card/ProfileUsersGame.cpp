#include "app/menu/card/ProfileUsersGame.h"

#include "account/ShopCatalogPolicy.h"
#include "app/menu/common/AccountTexts.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {

QML_COMPONENT(ProfileUsersGame)

using namespace AccountTexts;

void ProfileUsersGame::Bind(const UserProfileAchivement& data) {
    show(element());
    const profileUser& player = data.profileUser;
    setPictureKey(deliveredAvatar, ShopCatalogPolicy::Key(CustomizationGroup::Avatar, player.AvatarID));
    setRichText(txtProfileDisplayname, player.Displayname);
    setText(txtProfileUserType, TextValueBinder::GetTextValue(TopicLanguage::UserType, player.PlayerType));
    setText(txtRefralCode, PublicCode(player.RefralCode));

    setText(txtProfileMatchCount, QString::number(qint64(player.win) + player.loose));
    setText(txtProfileWin, QString::number(player.win));
    setText(txtProfilePlayTime, QString::number(player.PlayTime));
    setText(txtProfileRefralCount, People(player.RefralCount));
    setText(txtProfileWinDeraz, Games(player.WinDeraz));
    setText(txtProfileWinCity, Games(player.WinCity));
    setText(txtProfileWinMostaghel, Games(player.WinMostaghel));
    setText(txtGodCount, Games(player.GodCount));
    setText(txtPlayTimeGod, Minutes(player.PlayTimeGod));

    setText(txtDisconnectCount, QString::number(player.DisconnectCount));
    setText(txtErrorGamePlay, QString::number(player.ErrorGamePlayCount));
    setText(txtErrorbehaviour, QString::number(player.ErrorBehaviuorCount));
    if (achivementBinder)
        achivementBinder->Draw(data.userAchivement, player.RefralCode);
    if (decorations)
        decorations->Bind(player);
    Publish(userId, player.RefralCode);
    emit bound();
}

} // namespace Dravelin
