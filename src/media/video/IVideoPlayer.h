#pragma once

#include "assets/content/Asset.h"

#include <QImage>
#include <QObject>

namespace Dravelin {

/// Decodes one clip at a time into pictures, without sound. Its signals come on the main thread, never from inside one
/// of its operations, and only for the clip that was prepared last.
class IVideoPlayer : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    /// At its end the clip starts again, and `ended` tells of each turn.
    bool isLooping = false;

    /// False when this program has no decoder at all.
    virtual bool IsAvailable() const = 0;
    /// Drops the clip it has, and answers with `prepared` or `failed`.
    virtual void Prepare(const VideoClip& clip) = 0;
    virtual void Play() = 0;
    virtual void Pause() = 0;
    /// Releases the clip and its decoder.
    virtual void Stop() = 0;
    virtual bool IsPrepared() const = 0;
    virtual bool IsPlaying() const = 0;

    // In seconds.
    virtual double Position() const = 0;
    virtual double Length() const = 0;
    /// Does nothing in a clip that cannot seek.
    virtual void Seek(double position) = 0;

signals:
    void prepared();
    void frameReady(const QImage& frame);
    void ended();
    void failed(const QString& message);
};

} // namespace Dravelin
