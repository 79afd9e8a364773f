#include "media/roles/RoomRoleImages.h"

#include "media/roles/RoomSnapshot.h"
#include "media/roles/SelfRoleUi.h"

namespace Dravelin {

QML_COMPONENT(RoomRoleImages)

namespace {

void SetViewShown(const AuthorizedRoleImageView& view, bool shown) {
    setShown(view.element(), shown);
    setShown(view.title, shown);
}

} // namespace

void RoomRoleImages::ClearAll() {
    for (RoomRoleImages* images : Living<RoomRoleImages>::All())
        images->ResetLifetime();
}

void RoomRoleImages::Configure(QObject* card, AuthorizedRoleImageView* first, AuthorizedRoleImageView* second) {
    owner = card;
    left = first;
    right = second;
    ResetLifetime();
}

bool RoomRoleImages::Show(bool useModern, int scenarioId, int roleId) {
    Clear();
    const auto name = SelfRoleUi::TryName(useModern, scenarioId, roleId);
    const auto room = RoomSnapshot::Take();
    const auto member = Card() ? Card()->RevealedMember() : std::nullopt;
    if (!name || !room || room->scenario != scenarioId || room->isNewer != useModern || !member || !IsActive())
        return false;

    const auto isCurrent = [self = QPointer(this), room, member] {
        return self && self->IsActive() && self->Card() && self->Card()->RevealedMember() == member &&
               room->IsCurrent();
    };
    m_assignment = {{useModern, scenarioId, roleId}, *name, isCurrent};
    RefreshTarget();
    return !m_selected.isNull();
}

void RoomRoleImages::RefreshTarget() {
    if (!HasAssignment())
        return;
    const auto isOnCardsImage = [image = Card()->RoleImage()](const AuthorizedRoleImageView* view) {
        return view && view->picture && view->picture->target == image;
    };
    AuthorizedRoleImageView* pick = isOnCardsImage(left) ? left : isOnCardsImage(right) ? right : nullptr;
    if (pick == m_selected)
        return;

    if (m_selected) {
        m_selected->Clear();
        SetViewShown(*m_selected, false);
    }
    m_selected = pick;
    if (pick) {
        SetViewShown(*pick, true);
        pick->Bind(*m_assignment);
    }
}

void RoomRoleImages::Clear() {
    m_assignment.reset();
    m_selected = nullptr;
    for (AuthorizedRoleImageView* view : {left.get(), right.get()})
        if (view)
            view->Clear();
}

void RoomRoleImages::ResetLifetime() {
    ++LifetimeVersion;
    Clear();
}

void RoomRoleImages::OnFrame() {
    if (m_assignment && !m_assignment->Holds())
        ResetLifetime();
}

} // namespace Dravelin
