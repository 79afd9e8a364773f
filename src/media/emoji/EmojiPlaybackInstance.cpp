/*
 * Plays an animation from its lease by creating one picture per layer and posing them all after
 * each frame. Own starts playback and may be called once per copy; a single run ends in Finish,
 * which tells the listeners and then destroys the element. The lease is given back when the
 * component is destroyed.
 */
#include "media/emoji/EmojiPlaybackInstance.h"

#include "engine/scene/PictureItem.h"

namespace Dravelin {

namespace {

/// Of real time: a copy that plays once goes even while game time stands still.
constexpr double MaxSeconds = 30;

} // namespace

void EmojiPlaybackInstance::Own(AssetLease<EmojiAnimation> value, bool repeat) {
    if (m_lease)
        throw std::logic_error("Emoji instance already owns a lease.");
    // Read before the lease is moved out of the parameter.
    m_animation = value.Asset();
    m_lease = std::move(value);
    m_loop = repeat;
    m_started = Time::Real();

    for (const EmojiLayer& layer : std::as_const(m_animation.layers)) {
        auto* picture = new PictureItem(element());
        picture->SetImage(layer.image);
        m_layers.append(picture);
    }
    Pose();
}

void EmojiPlaybackInstance::Finish() {
    // The flag is set before anything else, so a call from within a Completed handler returns at
    // once.
    if (std::exchange(m_finished, true))
        return;
    // A Completed handler may destroy the element itself, so it is held by a pointer that then
    // turns null.
    const QPointer copy = element();
    RunGuarded("emoji completed", [this] { emit Completed(); });
    destroy(copy);
}

void EmojiPlaybackInstance::OnLateFrame() {
    if (!m_lease)
        return;
    m_position += Time::Delta();
    if (m_position >= m_animation.duration)
        EmojiFinished();
    else if (!m_loop && Time::Real() - m_started > MaxSeconds)
        Finish();
    // After Finish the element may be gone, so there is nothing left to pose.
    if (!m_finished)
        Pose();
}

void EmojiPlaybackInstance::OnDestroyed() {
    m_finished = true;
    m_lease.Dispose();
}

void EmojiPlaybackInstance::EmojiFinished() {
    // The overshoot is dropped: with a duration of 2, a position of 2.05 starts again at 0, not at
    // 0.05.
    if (m_loop)
        m_position = 0;
    else
        Finish();
}

void EmojiPlaybackInstance::Pose() {
    // Layers fill the largest centred square, and poses count in its sides. In a box of 200 by 100
    // the side is 100 and the corner (50, 0), so a pose of (0.5, 0) puts the layer at (100, 0).
    const QSizeF box = element()->size();
    const double side = std::min(box.width(), box.height());
    const QPointF corner((box.width() - side) / 2, (box.height() - side) / 2);
    for (qsizetype index = 0; index < m_layers.size(); ++index) {
        const EmojiPose pose = m_animation.layers.at(index).PoseAt(m_position);
        QQuickItem* layer = m_layers[index];
        layer->setSize({side, side});
        layer->setPosition(corner + QPointF(pose.x, pose.y) * side);
        layer->setRotation(pose.rotation);
        layer->setScale(pose.scale);
        layer->setOpacity(pose.opacity);
    }
}

} // namespace Dravelin
