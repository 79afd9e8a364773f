#pragma once

#include <QImage>
#include <QList>

namespace Dravelin {

/// Where a layer stands at one moment. Offsets are parts of the emoji's side, the rotation is in degrees clockwise.
struct EmojiPose {
    double time = 0;
    double x = 0;
    double y = 0;
    double rotation = 0;
    double scale = 1;
    double opacity = 1;
};

struct EmojiLayer {
    QImage image;
    /// At least one, by ascending time.
    QList<EmojiPose> keys;

    /// Eases from key to key, and stands still before the first and after the last.
    EmojiPose PoseAt(double time) const;
};

/// An animated emoji: pictures, drawn first to last, that move from pose to pose.
struct EmojiAnimation {
    /// Seconds.
    double duration = 0;
    QList<EmojiLayer> layers;

    /// Throws AssetDeliveryException.
    static EmojiAnimation Parse(const QByteArray& json);
};

} // namespace Dravelin
