#include "kept/media/VideoPlaylistPlayer.h"

#include "media/video/VideoEffect.h"

#include <QRandomGenerator>

namespace Dravelin {

QML_COMPONENT(VideoPlaylistPlayer)
QML_COMPONENT(VideoLoopAnimatorReset)

void VideoPlaylistPlayer::OnCreated() {
    if (!videoPlayer)
        videoPlayer = componentOf<IVideoPlayer>(element());
    if (!videoPlayer) {
        Log::Error("Video", "VideoPlaylistPlayer: VideoPlayer reference is missing.");
        return SetEnabled(false);
    }
    videoPlayer->isLooping = false;
    connect(videoPlayer, &IVideoPlayer::prepared, this, &VideoPlaylistPlayer::StartPrepared);
    connect(videoPlayer, &IVideoPlayer::ended, this, &VideoPlaylistPlayer::FinishClip);
}

void VideoPlaylistPlayer::OnStarted() {
    if (playOnStart)
        Play();
}

void VideoPlaylistPlayer::Play() {
    if (!HasClips())
        return Log::Warning("Video", "VideoPlaylistPlayer: No clips in playlist.");
    if (currentIndex < 0)
        PrepareAndPlay(NextIndex(false));
    else if (isPrepared && videoPlayer)
        videoPlayer->Play();
    else
        PrepareAndPlay(currentIndex);
}

void VideoPlaylistPlayer::Pause() {
    if (IsPlaying())
        videoPlayer->Pause();
}

void VideoPlaylistPlayer::StopPlayback() {
    playRequestedAfterPrepare = isPrepared = false;
    isStopping = true;
    if (videoPlayer)
        videoPlayer->Stop();
}

void VideoPlaylistPlayer::Next() {
    if (HasClips())
        PrepareAndPlay(NextIndex(true));
}

void VideoPlaylistPlayer::Previous() {
    const int count = int(clips.size());
    if (count > 0 && playMode == PlayMode::Random)
        PrepareAndPlay(Track(RandomIndex()));
    else if (count > 0)
        PlayClipByIndex(currentIndex < 0 ? 0 : (currentIndex + count - 1) % count);
}

void VideoPlaylistPlayer::PlayClipByIndex(int index) {
    if (index < 0 || index >= clips.size())
        return Log::Warning("Video", QString("VideoPlaylistPlayer: Invalid clip index %1").arg(index));
    lastRandomIndex = index;
    sameClipRepeatCount = 1;
    PrepareAndPlay(index);
}

void VideoPlaylistPlayer::SetClips(const QStringList& newClips) {
    clips = newClips;
    currentIndex = lastRandomIndex = -1;
    sameClipRepeatCount = 0;
}

int VideoPlaylistPlayer::NextIndex(bool manual) {
    if (clips.size() <= 1)
        return int(clips.size()) - 1;
    if (playMode == PlayMode::Random)
        return Track(RandomIndex());
    if (currentIndex + 1 < clips.size())
        return Track(currentIndex + 1);
    return loopPlaylist || manual ? Track(0) : -1;
}

int VideoPlaylistPlayer::RandomIndex() const {
    QList<int> present;
    for (int index = 0; index < clips.size(); ++index)
        if (!clips[index].isEmpty())
            present << index;
    if (present.size() > 1 && sameClipRepeatCount >= std::max(maxSameClipRepeatInRow, 1))
        present.removeOne(lastRandomIndex);
    return present.isEmpty() ? -1 : present[QRandomGenerator::global()->bounded(present.size())];
}

int VideoPlaylistPlayer::Track(int index) {
    if (index >= 0)
        sameClipRepeatCount = std::exchange(lastRandomIndex, index) == index ? sameClipRepeatCount + 1 : 1;
    return index;
}

void VideoPlaylistPlayer::PrepareAndPlay(int index) {
    for (qsizetype tries = clips.size(); tries > 0 && index >= 0 && index < clips.size() && videoPlayer; --tries) {
        currentIndex = index;
        if (!clips[index].isEmpty()) {
            isPrepared = isStopping = false;
            playRequestedAfterPrepare = true;
            return videoPlayer->Prepare({clips[index]});
        }
        Log::Warning("Video", QString("VideoPlaylistPlayer: Clip at index %1 is null.").arg(index));
        index = NextIndex(false);
    }
    StopPlayback();
}

void VideoPlaylistPlayer::StartPrepared() {
    isPrepared = true;
    if (isStopping || !std::exchange(playRequestedAfterPrepare, false))
        return;
    VideoEffect::Restart(animator);
    videoPlayer->Play();
}

void VideoPlaylistPlayer::FinishClip() {
    if (!isStopping && HasClips() && (clips.size() > 1 || loopSingleClip))
        PrepareAndPlay(NextIndex(false));
}

void VideoLoopAnimatorReset::OnCreated() {
    if (!videoPlayer)
        videoPlayer = componentOf<IVideoPlayer>(element());
    if (!videoPlayer)
        return;
    videoPlayer->isLooping = true;
    connect(videoPlayer, &IVideoPlayer::ended, this, [this] { VideoEffect::Restart(animator); });
}

} // namespace Dravelin
