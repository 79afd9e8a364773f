#pragma once

#include "assets/content/EmojiAnimation.h"

#include <QImage>

#include <variant>

namespace Dravelin {

using Sprite = QImage;

/// A clip stays on disk: this names its verified file in the cache.
struct VideoClip {
    QString path;

    bool operator==(const VideoClip&) const = default;
};

/// In the order of the alternatives of `Asset`.
enum class AssetKind { Sprite, EmojiAnimation, VideoClip };

/// Something delivered, ready for use. It is always data, never code.
using Asset = std::variant<Sprite, EmojiAnimation, VideoClip>;

template <class T>
constexpr AssetKind KindOf() {
    if constexpr (std::is_same_v<T, Sprite>)
        return AssetKind::Sprite;
    else
        return std::is_same_v<T, EmojiAnimation> ? AssetKind::EmojiAnimation : AssetKind::VideoClip;
}

/// Makes an asset of the verified `content` of the cache file at `path`. Throws AssetDeliveryException. Any thread.
Asset DecodeAsset(AssetKind kind, const QByteArray& content, const QString& path);

/// Reads a PNG or JPEG. One that claims more than 4096 pixels a side is refused before it is decoded.
Sprite DecodeSprite(const QByteArray& content, int maxSide = 4096);

/// About how many bytes of memory it holds.
qint64 MemoryOf(const Asset& asset);

} // namespace Dravelin
