#include "game/tools/help/HelpBinder.h"

#include "game/tools/help/HelpItem.h"
#include "media/roles/PublicRoleImageBinding.h"
#include "media/roles/SelfRoleUi.h"
#include "net/NetworkManager.h"
#include "protocol/rooms/ServerTables.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {

using NewScenariosClient::InteractionScenarioCatalogEntry;
using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(HelpBinder)

namespace {
/// The server of a newer scenario names its roles, and does not explain them.
constexpr auto ExplainedInGuide = "توضیح این نقش را در «راهنما»ی صفحهٔ اصلی بخوانید، یا پیش از بازی بالای میز.";

QString HelpText(int scenario, int role) {
    using enum TopicLanguage;
    static constexpr std::array topics{HelpNato,   HelpMozakere, HelpBazpors,  HelpPedarkhande, HelpJack,
                                       HelpZudiac, HelpFact,     HelpSherlook, HelpMasson};
    return size_t(scenario) < topics.size() ? TextValueBinder::GetTextValue(topics[scenario], role) : QString();
}

const InteractionScenarioCatalogEntry* NewerScenario(int id) {
    const ScenarioCatalogState& catalogue = ScenarioCatalogState::Combined();
    return catalogue.IsNewScenario(id) ? catalogue.TryGetScenario(id) : nullptr;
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
    return SelfRoleUi::TryName(m_isNewer, senarioIndex, role).value_or("نقش در دسترس نیست");
}

void HelpBinder::ShowRoleDetail(int role) {
    setText(txtBinderRoleName, RoleName(role));
    setText(txtBinderRoleDetail, m_isNewer ? ExplainedInGuide : HelpText(senarioIndex, role));
    if (deliveredRoleDetail)
        deliveredRoleDetail->Bind(m_isNewer, senarioIndex, role);
    show(panelRoleDetail);
}

void HelpBinder::ClearRoleDetailImage() {
    if (deliveredRoleDetail)
        deliveredRoleDetail->Clear();
    hide(panelRoleDetail);
}

void HelpBinder::OnCreated() {
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, &HelpBinder::Refresh);
}

void HelpBinder::OnShown() {
    Draw();
    if (m_isNewer)
        NetworkManager::instance->neighbours.scenarios->RequestScenarioDetails(senarioIndex);
}

void HelpBinder::OnHidden() {
    Clear();
    lobbyMode = false;
    hide(element());
}

HelpBinder::Columns HelpBinder::Roles() const {
    const auto* newer = NewerScenario(senarioIndex);
    if (!newer)
        return {{rootDeraz, ServerTables::GetDerazRoleId(senarioIndex)},
                {rootCity, ServerTables::GetCityRoleId(senarioIndex)},
                {rootMostaghel, ServerTables::GetMostaghelRoleId(senarioIndex)}};

    // The server's numbers may be repeated or below 0.
    QMap<int, QString> sides;
    for (const auto& role : newer->Roles.value_or(QList<NewScenariosClient::InteractionRoleDescriptor>()))
        if (role.Id >= 0)
            sides.insert(role.Id, role.Side);
    Columns columns{{rootDeraz, {}}, {rootCity, {}}, {rootMostaghel, {}}};
    for (const auto& [role, side] : sides.asKeyValueRange())
        columns[side == u"Deraz" ? 0 : side == u"City" ? 1 : 2].second.append(role);
    return columns;
}

void HelpBinder::Draw() {
    Clear();
    const auto* newer = NewerScenario(senarioIndex);
    m_isNewer = newer;
    setText(txtSenarioName, newer ? "نقش‌های " + newer->DisplayName
                                  : TextValueBinder::GetTextValue(TopicLanguage::SenarioName, senarioIndex));

    QList<HelpInRoleGame::RoleView> views;
    m_drawn = Roles();
    for (const auto& [column, roles] : m_drawn) {
        for (const int role : roles) {
            if (auto* card = componentOf<HelpItem>(instantiate(templateHelp, column))) {
                card->Bind(*this, role);
                views.emplace_back(role, card->RoleHideView);
            }
        }
    }
    helpInRoleGame.SetRoleViews(views);
    helpInRoleGame.ApplyMasks(lobbyMode);
}

/// Most changes are about other scenarios, and must not close what the player reads.
void HelpBinder::Refresh() {
    if (IsActive() && (m_isNewer != bool(NewerScenario(senarioIndex)) || Roles() != m_drawn))
        Draw();
}

void HelpBinder::Clear() {
    ClearRoleDetailImage();
    helpInRoleGame.ClearRoleViews();
    for (QQuickItem* column : {rootDeraz, rootCity, rootMostaghel})
        destroyChildren(column);
}

} // namespace Dravelin
