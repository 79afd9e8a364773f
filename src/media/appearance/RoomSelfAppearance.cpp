/*
 * Answers the network manager's request for the player's looks by resolving a selection from the
 * owned items at that moment, so no selection is cached here. When nothing can be resolved, the
 * member is left untouched and, if an account session exists, the owned items are read again for
 * the next attempt.
 */
#include "media/appearance/RoomSelfAppearance.h"

#include "net/NetworkManager.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

QML_COMPONENT(RoomSelfAppearance)

std::optional<RoomAppearanceSelection> RoomSelfAppearance::TryRead() const {
    try {
        const auto context = IsActive() ? m_source->TryGetContext() : std::nullopt;
        if (!context)
            return std::nullopt;
        const auto selection = RoomAppearanceSelection::Resolve(context->Owned(), context->ServerProfileAvatar);
        // The context is taken again after resolving, so the selection is dropped if the session,
        // ownership or asset service changed in between or is no longer ready.
        const auto afterwards = m_source->TryGetContext();
        if (selection.IsReady() && afterwards && afterwards->HasSameOwner(*context))
            return selection;
    } catch (const std::exception& error) {
        Log::Warning("RoomAppearance", "Selection unavailable: " + ErrorTypeName(error));
    }
    return std::nullopt;
}

void RoomSelfAppearance::OnCreated() {
    NetworkManager::instance->roomSelfAppearance.AnswerBy(this, [this](RoomUser& member) {
        const auto selection = TryRead();
        if (!selection) {
            // The player is asked to try again, which helps only when the owned items are read again, too.
            if (const SessionPtr session = CurrentAccountSession())
                Forget(ServiceHub::Instance->Customization()->EnsureReadyAsync(session));
            return false;
        }
        member.AvatarIndex = *selection->Profile.AvatarId;
        member.AvatarFrameIndex = *selection->Profile.FrameId;
        member.TombstoneIndex = *selection->TombstoneId;
        return true;
    });
}

} // namespace Dravelin
