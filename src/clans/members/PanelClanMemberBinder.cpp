#include "clans/members/PanelClanMemberBinder.h"

#include "clans/members/MemberTexts.h"
#include "clans/pages/ClansManager.h"
#include "services/legacy/MorvaneService.h"

namespace Dravelin::Clans {

QML_COMPONENT(ItemClanMember)
QML_COMPONENT(PanelClanMemberBinder)

void ItemClanMember::Bind(const tblClansMembers& member) {
    Publish(id, member.Id);
    Publish(name, member.DisplayName);
    Publish(role, RankTitle(member.userType));
    Publish(isLeading, member.userType <= ClanMembership::CoLeader);
    Publish(responsibility, member.ResponsibilityTitle);
    Publish(avatar, AvatarKey(member.avatar));
}

void PanelClanMemberBinder::OnCreated() {
    PagedRecords::OnCreated();
    connect(ClansManager::instance, &ClansManager::membersLoaded, this, &PanelClanMemberBinder::drawConversation);
    if (!Properties)
        return;
    connect(Properties, &PropertiesClanMember::rankChanged, this,
            [this](const tblClansMembers& member) { RefreshListView(member, false); });
    connect(Properties, &PropertiesClanMember::removed, this, &PanelClanMemberBinder::RemoveItem);
}

void PanelClanMemberBinder::drawConversation(const QList<tblClansMembers>& members) {
    BeginRead(CachedAccount().ID);
    hasMore = loadNextPaging(members);
}

void PanelClanMemberBinder::SetConnectedMembers(const QList<tblClansMembers>& members, bool reset) {
    if (reset)
        BeginRead(CachedAccount().ID);
    Rows().Set(members);
    hasMore = true;
}

void PanelClanMemberBinder::RefreshListView(const tblClansMembers& member, bool isNew) {
    if (ConnectedMembershipChanged)
        ConnectedMembershipChanged();
    else
        PagedRecords::RefreshListView(member, isNew);
}

void PanelClanMemberBinder::RemoveItem(int id) {
    if (ConnectedMembershipChanged)
        ConnectedMembershipChanged();
    else
        Rows().Remove(id);
}

void PanelClanMemberBinder::Open(int id) {
    const int row = Rows().IndexOf(id);
    if (Properties && row >= 0)
        Properties->Show(Data()[row]);
}

void PanelClanMemberBinder::Retry() {
    if (ConnectedMembershipChanged)
        ConnectedMembershipChanged();
    else
        LoadMoreAchivement();
}

void PanelClanMemberBinder::LoadNextPage() {
    if (ConnectedNextPage)
        return ConnectedNextPage();
    const auto use = [this](bool ok, const std::optional<QList<tblClansMembers>>& members) {
        if (ok)
            hasMore = members && loadNextPaging(*members);
        return ok;
    };
    MorvaneService::instance->GetClanMembers(Data().first().clanID, LastKey(), Continuing(use));
}

} // namespace Dravelin::Clans
