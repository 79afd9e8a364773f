#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Living.h"
#include "media/roles/RoleAssignment.h"

namespace Dravelin {

/// Keeps the player's role on the reveal screen until a card has turned over. Its cards are the SelfRoleImageViews
/// below its element.
class SelfRoleReveal : public Component {
    Q_OBJECT

public:
    bool Bind(bool useModern, int scenarioId, int roleId);
    bool Holds() const { return m_assignment && m_assignment->Holds(); }
    /// Shows the role on the image of the card that was picked.
    Q_INVOKABLE void Reveal(QQuickItem* target);
    Q_INVOKABLE void Clear();

protected:
    void OnFrame() override;
    void OnHidden() override { Clear(); }
    void OnDestroyed() override { Clear(); }

private:
    Living<SelfRoleReveal> m_living{this};
    std::optional<RoleAssignment> m_assignment;
};

} // namespace Dravelin
