#include "media/roles/SelfRoleReveal.h"

#include "media/roles/AuthorizedRoleImageView.h"
#include "media/roles/SelfRoleUi.h"

namespace Dravelin {

QML_COMPONENT(SelfRoleReveal)

bool SelfRoleReveal::Bind(bool useModern, int scenarioId, int roleId) {
    Clear();
    m_assignment = SelfRoleUi::TryPrepare(useModern, scenarioId, roleId);
    return m_assignment.has_value();
}

void SelfRoleReveal::Reveal(QQuickItem* target) {
    if (auto* card = componentOf<SelfRoleImageView>(target))
        card->Bind(m_assignment.value_or(RoleAssignment()));
}

void SelfRoleReveal::Clear() {
    m_assignment.reset();
    for (SelfRoleImageView* card : componentsInChildren<SelfRoleImageView>(element()))
        card->Clear();
}

void SelfRoleReveal::OnFrame() {
    if (m_assignment && !m_assignment->Holds())
        Clear();
}

} // namespace Dravelin
