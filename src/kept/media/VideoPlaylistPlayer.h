#pragma once

#include "engine/scene/Component.h"
#include "media/video/IVideoPlayer.h"

namespace Dravelin {

/// Plays a list of clips on one video player, in order or at random, and restarts an animation with each of them.
class VideoPlaylistPlayer : public Component {
    Q_OBJECT

public:
    enum class PlayMode { Sequential, Random };
    Q_ENUM(PlayMode)

    /// When not set, the one declared in the same element.
    REFERENCE(Dravelin::IVideoPlayer, videoPlayer)
    REFERENCE(QObject, animator)
    /// The clips' files; an empty entry is a missing clip.
    SETTING(QStringList, clips, {})
    SETTING(PlayMode, playMode, PlayMode::Sequential)
    SETTING(bool, loopSingleClip, true)
    SETTING(bool, loopPlaylist, true)
    SETTING(int, maxSameClipRepeatInRow, 1)
    SETTING(bool, playOnStart, true)

public:
    Q_INVOKABLE void Play();
    Q_INVOKABLE void Resume() { Play(); }
    Q_INVOKABLE void Pause();
    Q_INVOKABLE void StopPlayback();
    Q_INVOKABLE void Next();
    Q_INVOKABLE void Previous();
    Q_INVOKABLE void PlayClipByIndex(int index);
    Q_INVOKABLE void SetClips(const QStringList& newClips);
    Q_INVOKABLE void SetPlayModeSequential() { playMode = PlayMode::Sequential; }
    Q_INVOKABLE void SetPlayModeRandom() { playMode = PlayMode::Random; }
    Q_INVOKABLE void SetAnimator(QObject* targetAnimator) { animator = targetAnimator; }

    int CurrentIndex() const { return currentIndex; }
    bool IsPlaying() const { return videoPlayer && videoPlayer->IsPlaying(); }
    bool HasClips() const { return !clips.isEmpty(); }

protected:
    void OnCreated() override;
    void OnStarted() override;

private:
    int NextIndex(bool manual);
    int RandomIndex() const;
    int Track(int index);
    /// Goes on to the next clip that is there, through the list once at most.
    void PrepareAndPlay(int index);
    void StartPrepared();
    void FinishClip();

    int currentIndex = -1;
    int lastRandomIndex = -1;
    int sameClipRepeatCount = 0;
    bool isPrepared = false;
    bool isStopping = false;
    bool playRequestedAfterPrepare = false;
};

/// Makes a video loop, and restarts an animation at each turn so that the two stay in step.
class VideoLoopAnimatorReset : public Component {
    Q_OBJECT
    /// When not set, the one declared in the same element.
    REFERENCE(Dravelin::IVideoPlayer, videoPlayer)
    REFERENCE(QObject, animator)

protected:
    void OnCreated() override;
};

} // namespace Dravelin
