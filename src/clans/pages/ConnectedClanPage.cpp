#include "clans/pages/ConnectedClanPage.h"

#include "ui/Toast.h"

namespace Dravelin::Clans {

QML_COMPONENT(ConnectedClanPage)

void ConnectedClanPage::OnCreated() {
    manager->ConnectedClan = this;
    connect(window, &ClanFeaturesController::opened, manager, &ClansManager::PrepareConnectedClan);
    connect(window, &ClanFeaturesController::clanRead, manager, &ClansManager::RenderConnectedClan);
    connect(window, &ClanFeaturesController::countsRead, manager, &ClansManager::ShowCounts);
    connect(window, &ClanFeaturesController::badgesRead, manager, &ClansManager::RenderConnectedBadges);

    ClanMemberPages* pages = window->pages;
    members->ConnectedNextPage = [pages] { pages->LoadMore(); };
    members->ConnectedMembershipChanged = [pages] { pages->Reload(); };
    connect(pages, &ClanMemberPages::changed, members, [this, pages](bool reset) {
        // While the same clan's members are read anew the old ones stay, or the page would jump.
        if (window->ClanId() == 0)
            members->SetConnectedMembers({}, true);
        else if (pages->Permissions())
            members->SetConnectedMembers(pages->Rows(), reset && members->Data().isEmpty());
    });
    connect(pages, &ClanMemberPages::loading, members, &PanelClanMemberBinder::SetLoading);
    connect(pages, &ClanMemberPages::loaded, members, [this, pages](bool ok) {
        if (!ok && !pages->Permissions())
            members->SetConnectedMembers({}, true);
        members->SetOutcome(ok);
    });

    PropertiesClanMember* properties = members->Properties;
    properties->ConnectedClan = this;
    connect(window->actions, &ClanMemberActions::rightsChanged, properties, &PropertiesClanMember::SetRights);
    connect(window->actions, &ClanMemberActions::memberLeft, properties, &PropertiesClanMember::Close);
    // The page's own line for it is out of sight wherever a member is chosen.
    connect(window->actions, &ClanMemberActions::told, this, [](const QString& text) { Toast::Show(text); });
}

Task<> ConnectedClanPage::OpenClanAsync(int clanId) {
    manager->ShowClanPage();
    return window->OpenClanAsync(clanId);
}

} // namespace Dravelin::Clans
