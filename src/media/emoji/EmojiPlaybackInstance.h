#pragma once

#include "assets/AssetLease.h"
#include "engine/scene/Component.h"

namespace Dravelin {

/// One playing copy of an emoji. It draws the animation in the middle of its element, holds its lease, and destroys
/// the element when playback is over.
class EmojiPlaybackInstance : public Component {
    Q_OBJECT

public:
    /// Starts playback: once, or with `repeat` until the copy is destroyed.
    void Own(AssetLease<EmojiAnimation> value, bool repeat);
    void Finish();
    bool IsFinished() const { return m_finished; }

signals:
    /// Playback has ended by itself.
    void Completed();

protected:
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    void EmojiFinished();
    void Pose();

    AssetLease<EmojiAnimation> m_lease;
    EmojiAnimation m_animation;
    /// Owned by the element.
    QList<QQuickItem*> m_layers;
    bool m_loop = true;
    bool m_finished = false;
    double m_started = 0;
    double m_position = 0;
};

} // namespace Dravelin
