#include "assets/content/EmojiAnimation.h"

#include "assets/catalog/AssetDocument.h"
#include "assets/content/Asset.h"

#include <cmath>

namespace Dravelin {

namespace {

constexpr qsizetype MaxBytes = 2 * 1024 * 1024;
constexpr qsizetype MaxLayers = 16;
constexpr qsizetype MaxKeys = 256;
constexpr int MaxLayerSide = 1024;
constexpr double MaxSeconds = 30;

struct KeyRecord {
    double time = 0;
    std::optional<double> x, y, rotation, scale, opacity;
    RECORD(time, x, y, rotation, scale, opacity)
};

struct LayerRecord {
    QString image;
    QList<KeyRecord> keys;
    RECORD(image, keys)
};

struct AnimationRecord {
    int format = 0;
    double duration = 0;
    QList<LayerRecord> layers;
    RECORD(format, duration, layers)
};

void Require(bool condition) {
    if (!condition)
        throw AssetDeliveryException("The emoji animation is out of bounds.");
}

EmojiLayer ReadLayer(const LayerRecord& record) {
    Require(!record.keys.isEmpty() && record.keys.size() <= MaxKeys);
    EmojiLayer layer{DecodeSprite(QByteArray::fromBase64(record.image.toLatin1()), MaxLayerSide)};
    EmojiPose pose;
    for (const KeyRecord& key : record.keys) {
        Require(key.time >= pose.time);
        pose = {.time = key.time,
                .x = std::clamp(key.x.value_or(pose.x), -4.0, 4.0),
                .y = std::clamp(key.y.value_or(pose.y), -4.0, 4.0),
                .rotation = std::clamp(key.rotation.value_or(pose.rotation), -36000.0, 36000.0),
                .scale = std::clamp(key.scale.value_or(pose.scale), 0.0, 8.0),
                .opacity = std::clamp(key.opacity.value_or(pose.opacity), 0.0, 1.0)};
        layer.keys.append(pose);
    }
    return layer;
}

} // namespace

EmojiPose EmojiLayer::PoseAt(double time) const {
    const auto next = std::ranges::upper_bound(keys, time, {}, &EmojiPose::time);
    if (next == keys.begin())
        return keys.first();
    if (next == keys.end())
        return keys.last();

    const EmojiPose& from = *std::prev(next);
    const double part = (time - from.time) / (next->time - from.time);
    const double eased = part * part * (3 - 2 * part);
    const auto between = [&](double EmojiPose::* value) { return std::lerp(from.*value, (*next).*value, eased); };
    return {time,
            between(&EmojiPose::x),
            between(&EmojiPose::y),
            between(&EmojiPose::rotation),
            between(&EmojiPose::scale),
            between(&EmojiPose::opacity)};
}

EmojiAnimation EmojiAnimation::Parse(const QByteArray& json) {
    const auto record = ReadAssetDocument<AnimationRecord>(json, "emoji animation", MaxBytes);
    Require(record.duration > 0 && record.duration <= MaxSeconds);
    Require(!record.layers.isEmpty() && record.layers.size() <= MaxLayers);

    EmojiAnimation animation{record.duration};
    for (const LayerRecord& layer : record.layers)
        animation.layers.append(ReadLayer(layer));
    return animation;
}

} // namespace Dravelin
