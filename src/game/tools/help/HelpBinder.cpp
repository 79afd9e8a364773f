#include "game/tools/help/HelpBinder.h"

#include "game/tools/help/HelpItem.h"
#include "media/roles/PublicRoleImageBinding.h"
#include "media/roles/SelfRoleUi.h"
#include "net/NetworkManager.h"
#include "protocol/rooms/ServerTables.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {

QML_COMPONENT(HelpBinder)

namespace {
QString HelpText(int scenario, int role) {
    using enum TopicLanguage;
    static constexpr std::array topics{HelpNato,   HelpMozakere, HelpBazpors,  HelpPedarkhande, HelpJack,
                                       HelpZudiac, HelpFact,     HelpSherlook, HelpMasson};
    return size_t(scenario) < topics.size() ? TextValueBinder::GetTextValue(topics[scenario], role) : QString();
}
} // namespace

void HelpBinder::SetSenarioByNetworkManager() {
    SetSenario(NetworkManager::instance->gameMode);
}

void HelpBinder::SetSenarioByNetworkManagerLobby() {
    lobbyMode = true;
    SetSenarioByNetworkManager();
}

void HelpBinder::SetSenario(int mode) {
    if (std::exchange(senarioIndex, mode) != mode && IsActive())
        Draw();
}

QString HelpBinder::RoleName(int role) const {
    return SelfRoleUi::TryName(false, senarioIndex, role).value_or("نقش در دسترس نیست");
}

void HelpBinder::ShowRoleDetail(int role) {
    setText(txtBinderRoleName, RoleName(role));
    setText(txtBinderRoleDetail, HelpText(senarioIndex, role));
    if (deliveredRoleDetail)
        deliveredRoleDetail->Bind(false, senarioIndex, role);
    show(panelRoleDetail);
}

void HelpBinder::ClearRoleDetailImage() {
    if (deliveredRoleDetail)
        deliveredRoleDetail->Clear();
    hide(panelRoleDetail);
}

void HelpBinder::OnHidden() {
    Clear();
    lobbyMode = false;
    hide(element());
}

void HelpBinder::Draw() {
    Clear();
    setText(txtSenarioName, TextValueBinder::GetTextValue(TopicLanguage::SenarioName, senarioIndex));

    QList<HelpInRoleGame::RoleView> views;
    const auto addCards = [&](const QList<int>& roles, QQuickItem* column) {
        for (const int role : roles) {
            if (auto* card = componentOf<HelpItem>(instantiate(templateHelp, column))) {
                card->Bind(*this, role);
                views.emplace_back(role, card->RoleHideView);
            }
        }
    };
    addCards(ServerTables::GetDerazRoleId(senarioIndex), rootDeraz);
    addCards(ServerTables::GetCityRoleId(senarioIndex), rootCity);
    addCards(ServerTables::GetMostaghelRoleId(senarioIndex), rootMostaghel);
    helpInRoleGame.SetRoleViews(views);
    helpInRoleGame.ApplyMasks(lobbyMode);
}

void HelpBinder::Clear() {
    ClearRoleDetailImage();
    helpInRoleGame.ClearRoleViews();
    for (QQuickItem* column : {rootDeraz, rootCity, rootMostaghel})
        destroyChildren(column);
}

} // namespace Dravelin
