#pragma once

#include "engine/scene/Living.h"
#include "media/roles/AuthorizedRoleImageView.h"
#include "media/roles/IRoleCard.h"

namespace Dravelin {

/// Shows a revealed role on a player card, until the card's member or anything about the room changes.
class RoomRoleImages : public Component {
    Q_OBJECT
    /// The card: a component that is an IRoleCard.
    REFERENCE(QObject, owner)
    REFERENCE(Dravelin::AuthorizedRoleImageView, left)
    REFERENCE(Dravelin::AuthorizedRoleImageView, right)

public:
    /// Grows whenever the display is reset, so that the card's owner can tell.
    qint64 LifetimeVersion = 0;

    /// Resets those of all cards.
    static void ClearAll();

    void Configure(QObject* card, AuthorizedRoleImageView* first, AuthorizedRoleImageView* second);
    bool Show(bool useModern, int scenarioId, int roleId);
    /// Moves the role to the view on the card's present role image.
    void RefreshTarget();
    void Clear();
    void ResetLifetime();

    bool HasAssignment() const { return m_assignment && m_assignment->Holds(); }

protected:
    void OnFrame() override;
    void OnHidden() override { ResetLifetime(); }

private:
    const IRoleCard* Card() const { return dynamic_cast<const IRoleCard*>(owner.get()); }

    Living<RoomRoleImages> m_living{this};
    std::optional<RoleAssignment> m_assignment;
    QPointer<AuthorizedRoleImageView> m_selected;
};

} // namespace Dravelin
