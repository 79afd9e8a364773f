#include "media/roles/SelfRoleUi.h"

#include "media/roles/RoomRoleImages.h"
#include "media/roles/RoomSnapshot.h"
#include "media/roles/SelfRoleReveal.h"
#include "net/NetworkManager.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "settings/GameState.h"
#include "ui/text/TextValues.h"

namespace Dravelin::SelfRoleUi {

namespace {

/// By classic scenario.
constexpr std::array Topics{
    TopicLanguage::RoleNameNato,    TopicLanguage::RoleNameMozakere,
    TopicLanguage::RoleNameBazpors, TopicLanguage::RoleNamePedarkhande,
    TopicLanguage::RoleNameJack,    TopicLanguage::RoleNameZudiac,
    TopicLanguage::RoleFact,        TopicLanguage::RoleNameSherlook,
    TopicLanguage::RoleNameMasson,
};

QString ClassicName(int scenario, int role) {
    if (scenario < 0 || scenario >= std::ssize(Topics))
        return {};
    return TextValues::Strings(Topics[scenario]).value(role).Texts.value(GameState::instance->LanguageIndex);
}

QString NewerName(int scenario, int role) {
    const auto* known = NewScenariosClient::ScenarioCatalogState::Combined().TryGetRole(scenario, role);
    return known ? known->Name : QString();
}

} // namespace

std::optional<QString> TryName(bool modern, int scenario, int role) {
    const QString name = modern ? NewerName(scenario, role) : ClassicName(scenario, role);
    return name.isEmpty() ? std::nullopt : std::optional(name);
}

std::optional<RoleAssignment> TryPrepare(bool modern, int scenario, int role) {
    const auto name = TryName(modern, scenario, role);
    const auto room = RoomSnapshot::Take();
    if (!name || !room || room->scenario != scenario || room->isNewer != modern)
        return std::nullopt;
    const RoleAssignment assignment{{modern, scenario, role}, *name, [room, role] {
                                        return room->IsCurrent() && NetworkManager::instance->RoleIndex == role;
                                    }};
    return assignment.Holds() ? std::optional(assignment) : std::nullopt;
}

bool Handles(const QQuickItem* image) {
    return componentOf<SelfRoleImageView>(image);
}

bool NeedsAssignment(const QQuickItem* image) {
    const auto* view = componentOf<SelfRoleImageView>(image);
    return view && !view->HasAssignment();
}

bool Apply(QQuickItem* image, bool modern, int scenario, int role) {
    auto* view = componentOf<SelfRoleImageView>(image);
    if (!view)
        return false;
    view->Bind(TryPrepare(modern, scenario, role).value_or(RoleAssignment()));
    return view->HasAssignment();
}

bool TryHandle(QQuickItem* image, bool modern, int scenario, int role) {
    Apply(image, modern, scenario, role);
    return Handles(image);
}

void ClearHud() {
    for (SelfRoleImageView* view : Living<SelfRoleImageView>::All())
        if (!componentInParents<SelfRoleReveal>(view->element()))
            view->Clear();
}

void ClearAll() {
    ClearHud();
    RoomRoleImages::ClearAll();
    for (SelfRoleReveal* reveal : Living<SelfRoleReveal>::All())
        reveal->Clear();
}

} // namespace Dravelin::SelfRoleUi
