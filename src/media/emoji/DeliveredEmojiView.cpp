/*
 * Loads the animation for an id and hands its lease to a playback copy created under root, hiding
 * the placeholder meanwhile. Each binding starts with Clear, which cancels the pending request and
 * destroys the old copy, so a view plays at most one emoji.
 */
#include "media/emoji/DeliveredEmojiView.h"

namespace Dravelin {

QML_COMPONENT(DeliveredEmojiView)

void DeliveredEmojiView::Configure(QQuickItem* parent, QQuickItem* image) {
    // Has to run before the fields change, so that the old placeholder is shown again.
    Clear();
    root = parent;
    placeholder = image;
}

Task<> DeliveredEmojiView::BindAsync(AssetDeliveryService* assets, int id, bool loop, CancellationToken ct,
                                     Action completed) {
    Clear();
    if (!IsActive() || ct.stop_requested())
        co_return;
    if (!assets || id < 0 || !root)
        throw std::invalid_argument("Invalid emoji binding.");

    ItemId = id;
    AssetLease<EmojiAnimation> lease = co_await m_request.LoadAsync<EmojiAnimation>(assets, Key(id), ct);
    if (!lease || !root)
        co_return;

    m_instance = addComponent<EmojiPlaybackInstance>(instantiate(SurfaceTemplate, root));
    m_instance->Own(std::move(lease), loop);
    hide(placeholder);
    connect(m_instance, &EmojiPlaybackInstance::Completed, this, [this, completed] {
        show(placeholder);
        if (completed)
            completed();
    });
}

void DeliveredEmojiView::Clear() {
    m_request.Cancel();
    ItemId.reset();
    destroy(Instance());
    m_instance = nullptr;
    show(placeholder);
}

} // namespace Dravelin
