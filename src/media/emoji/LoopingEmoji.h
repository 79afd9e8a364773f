#pragma once

#include "media/emoji/DeliveredEmojiView.h"

namespace Dravelin {

/// Plays the emoji of a number over and over, whenever it is shown. A negative number plays none.
class LoopingEmoji : public DeliveredEmojiView {
    Q_OBJECT
    Q_PROPERTY(int emoji READ Emoji WRITE Play)
    SHOWN_VALUE(bool, isPlaying, false)
    /// It could not be loaded.
    SHOWN_VALUE(bool, hasFailed, false)

public:
    int Emoji() const { return m_emoji; }
    void Play(int emoji);

protected:
    void OnShown() override { Start(); }

private:
    void Start();
    Task<> PlayAsync(AssetDeliveryService* assets);

    int m_emoji = -1;
};

} // namespace Dravelin
