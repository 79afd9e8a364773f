#pragma once

#include "media/video/IVideoPlayer.h"

#include <QStringList>

namespace Dravelin {

/// A video player whose every event comes from the test. Scenes find it in Dravelin.Media.
class ScriptedVideoPlayer : public IVideoPlayer {
    Q_OBJECT

public:
    bool isAvailable = true;
    bool isPrepared = false;
    bool isPlaying = false;
    double position = 0;
    QStringList preparedClips;

    bool IsAvailable() const override { return isAvailable; }
    void Prepare(const VideoClip& clip) override {
        // A new clip starts unprepared at position 0, even if the last one was playing.
        Stop();
        preparedClips << clip.path;
    }
    // Without a prepared clip this leaves the player stopped.
    void Play() override { isPlaying = isPrepared; }
    void Pause() override { isPlaying = false; }
    void Stop() override {
        isPrepared = isPlaying = false;
        position = 0;
    }
    bool IsPrepared() const override { return isPrepared; }
    bool IsPlaying() const override { return isPlaying; }
    double Position() const override { return position; }
    double Length() const override { return 6; }
    // The position is taken as given, and not held within Length.
    void Seek(double to) override { position = to; }

    void FinishPreparing() {
        // Set before the signal, so that a handler can call Play at once.
        isPrepared = true;
        emit prepared();
    }
    // The clip stays prepared and the position stays where it was, so Play works again without
    // another Prepare.
    void End() {
        isPlaying = false;
        emit ended();
    }

private:
    static const int registered;
};

} // namespace Dravelin
