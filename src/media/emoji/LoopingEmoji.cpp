/*
 * Starts its emoji in a loop when shown or given a new number, and publishes the outcome. Without
 * ready assets nothing starts, and both published values stay false.
 */
#include "media/emoji/LoopingEmoji.h"

#include "media/AssetSource.h"

namespace Dravelin {

QML_COMPONENT(LoopingEmoji)

void LoopingEmoji::Play(int emoji) {
    m_emoji = emoji;
    Clear();
    Start();
}

void LoopingEmoji::Start() {
    Publish(hasFailed, false);
    Publish(isPlaying, false);
    AssetDeliveryService* assets = FindReadyAssets();
    if (IsActive() && assets && m_emoji >= 0)
        Forget(PlayAsync(assets));
}

Task<> LoopingEmoji::PlayAsync(AssetDeliveryService* assets) {
    // The component may be destroyed during the load, so its members are touched afterwards only
    // if this pointer still holds.
    const QPointer self(this);
    try {
        co_await BindAsync(assets, m_emoji, true);
        if (self)
            Publish(isPlaying, IsLoaded());
    } catch (const std::exception&) {
        if (self)
            Publish(hasFailed, true);
        throw;
    }
}

} // namespace Dravelin
