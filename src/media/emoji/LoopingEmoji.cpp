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
    AssetDeliveryService* assets = FindReadyAssets();
    if (IsActive() && assets && m_emoji >= 0)
        Forget(BindAsync(assets, m_emoji, true));
}

} // namespace Dravelin
