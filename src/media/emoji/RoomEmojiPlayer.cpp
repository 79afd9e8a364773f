/*
 * Gives each emoji its own slot over the target and frees the slot when playback ends, fails or
 * has to make room for a newer one. All slots belong to one session: a different owner, or the end
 * of the session, clears them.
 */
#include "media/emoji/RoomEmojiPlayer.h"

#include "media/AssetSource.h"
#include "media/emoji/DeliveredEmojiView.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

QML_COMPONENT(RoomEmojiPlayer)

void RoomEmojiPlayer::Play(int id, QQuickItem* target) {
    Play(FindAssets(), CurrentAccountSession(), id, target);
}

void RoomEmojiPlayer::Play(AssetDeliveryService* assets, SessionPtr owner, int id, QQuickItem* target) {
    if (!IsActive() || !assets || !assets->IsReady() || !owner || owner->IsEnded() || id < 0 || !isShown(target))
        return;
    if (owner != m_session.Session()) {
        Clear();
        m_session.Watch(owner, [this] { Clear(); });
    }
    // With a maximum of 4 and four slots in use, the oldest is released before the fifth emoji is
    // added. A setting of 0 counts as 1, and 20 counts as 8.
    while (m_slots.size() >= std::clamp(maximumConcurrent, 1, 8))
        Release(m_slots.first());

    QQuickItem* slot = instantiate(DeliveredEmojiView::SurfaceTemplate, target);
    auto* view = addComponent<DeliveredEmojiView>(slot);
    view->Configure(slot, nullptr);
    m_slots.append(view);
    Forget(LoadAsync(view, assets, id));
}

void RoomEmojiPlayer::Clear() {
    m_session.Stop();
    while (!m_slots.isEmpty())
        Release(m_slots.first());
}

Task<> RoomEmojiPlayer::LoadAsync(QPointer<DeliveredEmojiView> view, AssetDeliveryService* assets, int id) {
    // An error means that the view is still bound, so this player, which would have released it, is alive.
    try {
        co_await view->BindAsync(assets, id, false, {}, [this, view] { Release(view); });
    } catch (const std::exception& error) {
        Release(view);
        if (m_session.IsLive())
            Log::Warning("RoomEmoji", QString("Playback unavailable: %1 (%2).").arg(id).arg(ErrorTypeName(error)));
    }
}

// Takes the pointer by value, since callers pass an entry of the very list it is removed from. An
// entry whose view is already gone is removed too, which lets the loops in Play and Clear end.
void RoomEmojiPlayer::Release(QPointer<DeliveredEmojiView> view) {
    m_slots.removeOne(view);
    if (view)
        destroy(view->element());
}

} // namespace Dravelin
