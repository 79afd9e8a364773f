#pragma once

#include "media/AssetRequest.h"
#include "media/emoji/EmojiPlaybackInstance.h"

namespace Dravelin {

/// Plays one emoji on an element, once or in a loop. Hiding the view stops it.
class DeliveredEmojiView : public Component {
    Q_OBJECT
    /// Where the playing copy is put.
    ELEMENT(root)
    /// Shown while nothing plays.
    ELEMENT(placeholder)

public:
    static constexpr auto SurfaceTemplate = "Media/emoji/EmojiSurface";
    static constexpr auto KeyPrefix = "emoji-playback/";
    static QString Key(int id) { return KeyPrefix + QString::number(id); }

    std::optional<int> ItemId;

    void Configure(QQuickItem* parent, QQuickItem* image);
    /// Ends when the copy has started, or the binding was dropped. `completed` runs if the copy ends by itself.
    Task<> BindAsync(AssetDeliveryService* assets, int id, bool loop, CancellationToken ct = {}, Action completed = {});
    void Clear();

    bool IsLoaded() const { return m_instance && !m_instance->IsFinished(); }
    QQuickItem* Instance() const { return m_instance ? m_instance->element() : nullptr; }

protected:
    void OnHidden() override { Clear(); }
    void OnDestroyed() override { Clear(); }

private:
    AssetRequest m_request;
    QPointer<EmojiPlaybackInstance> m_instance;
};

} // namespace Dravelin
