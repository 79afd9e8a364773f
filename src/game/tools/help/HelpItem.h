#pragma once

#include "engine/scene/Component.h"

Q_MOC_INCLUDE("media/roles/PublicRoleImageBinding.h")

namespace Dravelin {

class HelpBinder;
class PublicRoleImageBinding;

/// The card of one role in the role help, which makes and destroys it.
class HelpItem : public Component {
    Q_OBJECT
    ELEMENT(txtRoleName)
    ELEMENT_AS(roleHideView, RoleHideView)
    REFERENCE(Dravelin::PublicRoleImageBinding, deliveredRole)

public:
    int RoleIndex = -1;

    void Bind(HelpBinder& owner, int roleIDX);
    Q_INVOKABLE void OpenRoleDetail();
    Q_INVOKABLE void PlayFx(int id);

private:
    QPointer<HelpBinder> boundOwner;
    int boundScenario = -1;
};

} // namespace Dravelin
