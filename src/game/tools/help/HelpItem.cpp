#include "game/tools/help/HelpItem.h"

#include "game/tools/help/HelpBinder.h"
#include "media/roles/PublicRoleImageBinding.h"
#include "shell/audio/FxPlayer.h"

namespace Dravelin {

QML_COMPONENT(HelpItem)

void HelpItem::Bind(HelpBinder& owner, int roleIDX) {
    RoleIndex = roleIDX;
    boundOwner = &owner;
    boundScenario = owner.senarioIndex;
    setText(txtRoleName, owner.RoleName(RoleIndex));
    if (deliveredRole)
        deliveredRole->Bind(owner.ShowsNewer(), boundScenario, RoleIndex);
}

void HelpItem::OpenRoleDetail() {
    if (boundOwner && boundOwner->senarioIndex == boundScenario)
        boundOwner->ShowRoleDetail(RoleIndex);
}

void HelpItem::PlayFx(int id) {
    FxPlayer::instance->PlayFx(id);
}

} // namespace Dravelin
