#pragma once

#include "core/Time.h"
#include "media/video/IVideoPlayer.h"

#include <QVideoFrame>

#include <functional>
#include <memory>

class QMediaPlayer;

namespace Dravelin {

/// The video player over Qt Multimedia. Nothing of a decoder is loaded until the first clip is prepared.
class MediaVideoPlayer : public IVideoPlayer {
    Q_OBJECT

public:
    /// Decoders run on the wall clock, so only a program that asks for them has them. It sets an environment variable:
    /// call it before threads are started.
    static void UseSystemDecoder();

    explicit MediaVideoPlayer(QObject* parent = nullptr);
    ~MediaVideoPlayer() override;

    bool IsAvailable() const override;
    void Prepare(const VideoClip& clip) override;
    void Play() override;
    void Pause() override;
    void Stop() override;
    bool IsPrepared() const override { return m_isPrepared; }
    bool IsPlaying() const override { return m_isPlaying; }
    double Position() const override;
    double Length() const override;
    void Seek(double position) override;

private:
    void Listen();
    /// Dropped if the clip is left first.
    void Later(std::function<void()> action);
    void FinishPreparing();
    void LeaveClip();
    void Fail(const QString& message);
    void ReachEnd();
    void TakeFrame(const QVideoFrame& frame);

    std::unique_ptr<QMediaPlayer> m_player;
    /// The clip before stays open: opening one probes the hardware on this thread, and the home clips take turns.
    std::unique_ptr<QMediaPlayer> m_previous;
    /// Ends that once the video has been paused for a while.
    Timer m_release;
    /// Receives the events of the present clip; those still queued end with it.
    std::unique_ptr<QObject> m_listener;
    QVideoFrame m_waitingFrame;
    bool m_isPrepared = false;
    bool m_isPlaying = false;
};

} // namespace Dravelin
