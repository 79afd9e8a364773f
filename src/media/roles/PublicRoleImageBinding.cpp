#include "media/roles/PublicRoleImageBinding.h"

namespace Dravelin {

QML_COMPONENT(PublicRoleImageBinding)
QML_COMPONENT(RoleHelpImageBinding)

std::optional<QString> PublicRoleImageBinding::LookUp(const AssetCatalogRegistry& registry) const {
    return registry.TryGetRoleImageKey(m_identity.modern, m_identity.scenario, m_identity.role);
}

} // namespace Dravelin
