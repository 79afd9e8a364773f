#include "clans/pages/ClanRows.h"

#include "clans/pages/ClanStanding.h"
#include "clans/pages/ClanTexts.h"
#include "clans/pages/ClansManager.h"
#include "media/pictures/ClanAppearanceView.h"

namespace Dravelin::Clans {

QML_COMPONENT(ItemClan)
QML_COMPONENT(ItemAchivementClan)

void ItemClan::Bind(const Clan& clan) {
    Publish(clanId, clan.id);
    Publish(isOwn, ClanStanding::Current().IsOwn(clan));
    Publish(colour, ClanColour(clan));
    setRichText(txtGroupName, HasApprovedName(clan) ? clan.name : UnapprovedName);
    setText(txtJoinType, JoinTypeText(clan));
    setText(txtMemeberCount, MemberCountText(clan));
    setText(txtGameCount, QString::number(clan.gameCount));
    setText(txtScore, QString::number(clan.score));
    if (deliveredAppearance)
        deliveredAppearance->Bind(clan.avatar, clan.bg);
}

void ItemClan::OpenClan() {
    if (ClansManager::instance)
        ClansManager::instance->ShowClan(clanId);
}

void ItemAchivementClan::Bind(const QString& title, int badge) {
    setText(txtTitle, title);
    setPictureKey(deliveredBadge, QString("achievement-badge/%1").arg(badge));
}

} // namespace Dravelin::Clans
