#include "clans/pages/ConnectedClanPage.h"

namespace Dravelin::Clans {

QML_COMPONENT(ConnectedClanPage)

void ConnectedClanPage::OnCreated() {
    manager->ConnectedClan = this;
    connect(window, &ClanFeaturesController::opened, manager, &ClansManager::PrepareConnectedClan);
    connect(window, &ClanFeaturesController::clanRead, manager, &ClansManager::RenderConnectedClan);
    connect(window, &ClanFeaturesController::badgesRead, manager, &ClansManager::RenderConnectedBadges);

    ClanMemberPages* pages = window->pages;
    members->ConnectedNextPage = [pages] { pages->LoadMore(); };
    members->ConnectedMembershipChanged = [pages] { pages->Reload(); };
    connect(pages, &ClanMemberPages::changed, members,
            [this, pages](bool reset) { members->SetConnectedMembers(pages->Rows(), reset); });
    connect(pages, &ClanMemberPages::loading, members, &PanelClanMemberBinder::SetLoading);
    connect(pages, &ClanMemberPages::loaded, members, &PanelClanMemberBinder::SetOutcome);

    PropertiesClanMember* properties = members->Properties;
    properties->ConnectedClan = this;
    connect(window->actions, &ClanMemberActions::rightsChanged, properties, &PropertiesClanMember::SetRights);
    connect(window->actions, &ClanMemberActions::memberLeft, properties, &PropertiesClanMember::Close);
}

Task<> ConnectedClanPage::OpenClanAsync(int clanId) {
    manager->ShowClanPage();
    return window->OpenClanAsync(clanId);
}

} // namespace Dravelin::Clans
