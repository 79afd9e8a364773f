#pragma once

#include "media/pictures/MappedImageBinding.h"
#include "media/roles/RoleIdentity.h"

namespace Dravelin {

/// Shows a role's picture where anybody may see it, as in the results and the role help.
class PublicRoleImageBinding : public MappedImageBinding {
    Q_OBJECT

public:
    Q_INVOKABLE void Bind(bool useModern, int scenarioId, int roleId) {
        Assign(m_identity, {useModern, scenarioId, roleId});
    }

    bool UsesModern() const { return m_identity.modern; }
    int ScenarioId() const { return m_identity.scenario; }
    int RoleId() const { return m_identity.role; }

protected:
    std::optional<QString> LookUp(const AssetCatalogRegistry& registry) const override;
    QString UnmappedMessage() const override { return "Role image has no mapping."; }

private:
    RoleIdentity m_identity;
};

class RoleHelpImageBinding : public PublicRoleImageBinding {
    Q_OBJECT
};

} // namespace Dravelin
