/*
 * Connects the playback machine to a video player and to the scene, and gets a first frame ready
 * before the page is entered. Initialize builds the machine, which calls back through Prepare,
 * Play, Pause and Stop, while the player's signals go to the machine with the generation they were
 * connected for. A new clip is primed first: it runs until a frame has visible content, is paused
 * there, and plays on when the machine says so. An error or a timeout gives the video up and
 * leaves the static background.
 */
#include "media/video/HomeVideoPlaybackController.h"

#include "assets/DevelopmentSettings.h"
#include "core/Scope.h"
#include "core/Setting.h"
#include "core/storage/Preferences.h"
#include "engine/scene/Stage.h"
#include "media/video/HomeVideoAssetOwner.h"
#include "media/video/VideoEffect.h"
#include "settings/ClientSettings.h"

#include <QQuickWindow>
#include <QRandomGenerator>

namespace Dravelin {

QML_COMPONENT(HomeVideoPlaybackController)

QString HomeVideoPlaybackController::DeviceFallbackKey() {
    // The app version and the system are part of the key, so an update of either gives the video
    // another chance.
    return "Zentar.HomeVideoFallback.v2." + Setting<ClientSettings>().version + '.' + QSysInfo::prettyProductName() +
           ' ' + QSysInfo::kernelVersion();
}

void HomeVideoPlaybackController::Initialize() {
    // Both OnCreated and PrepareAsync come here; whichever is second finds the machine already
    // built.
    if (playback)
        return;
    if (!player || !display || !home)
        throw std::logic_error("Home video references are incomplete.");

    const QQuickWindow* window = Stage::Current().Window();
    focused = window->isActive();
    connect(window, &QWindow::activeChanged, this, [this, window] { SetFocus(window->isActive()); });
    // Read before the display is made transparent; TakeFrame restores this value with the first
    // usable frame.
    originalDisplayAlpha = display->opacity();
    setOpacity(display, 0);
    // A looping player would restart the clip by itself, while the choice of the next clip belongs
    // to the machine.
    player->isLooping = false;
    if (!homeContent)
        homeContent = home;
    VideoEffect::SetFrozen(effect, true);

    // The interface is a private base, so the conversion has to be made inside this class and not
    // within emplace.
    IHomeVideoOutput<VideoClip>& output = *this;
    playback.emplace(
        output, [](int count) { return QRandomGenerator::global()->bounded(count); }, randomMode, loopPlaylist,
        maxSameRepeat);
    RefreshVisibility();
}

void HomeVideoPlaybackController::SetResourceSource(ResourceSource source) {
    if (IsReady())
        throw std::logic_error("Video resources are already retained.");
    resourceSource = std::move(source);
}

Task<> HomeVideoPlaybackController::PrepareAsync(AssetDeliveryService* assets, CancellationToken waiter) {
    const Scope preparation(this, waiter);
    Initialize();
    if (!player->IsAvailable() || Preferences::Device().Get<int>(DeviceFallbackKey()) == 1)
        DisableForDevice(false);
    if (IsReady())
        co_return;

    // The index is -1 until a clip has been started, so a repeated call does not load the clips
    // again.
    if (playback->CurrentIndex() < 0) {
        // Another caller may set the clips during this wait. The index is therefore tested once
        // more below, as SetClips throws when clips are assigned twice.
        const auto clips = co_await preparation(LoadClipsAsync(assets, waiter));
        if (!clips) {
            DisableForDevice(false);
        } else if (IsWorking() && playback->CurrentIndex() < 0) {
            if (clips->size() != 2 || clips->contains(VideoClip()))
                throw std::logic_error("Both home videos are required.");
            playback->SetClips(*clips);
            RefreshVisibility();
        }
    }

    // A window without the focus makes no frames, yet may be in plain sight: it must not stand at the loader.
    while (IsWorking() && !firstFrameReady && (focused || applicationPaused)) {
        if (PreparationTimedOut())
            HandleError(playback->Generation(), "Video first-frame preparation timed out.");
        else
            co_await Delay(0.01, preparation.Token());
    }
    entryPrepared = true;
    // Also true when the wait ended only because the window lost the focus, with the video still
    // working.
    UsedEntryFallback = !firstFrameReady;
}

/// None when they cannot be had in time: the game goes on without its video, and the next run tries again.
Task<std::optional<QList<VideoClip>>> HomeVideoPlaybackController::LoadClipsAsync(AssetDeliveryService* assets,
                                                                                  CancellationToken waiter) {
    // Cancelled by the caller or by the time limit, whichever comes first.
    const auto patience = CancellationSource::LinkedTo({waiter});
    Timer limit;
    limit.Start(PreparationSeconds, [&patience] { patience.Cancel(); });
    auto loading = resourceSource ? resourceSource(assets, patience.Token())
                                  : HomeVideoAssetOwner::GetOrCreate(hub, assets).PrepareAsync(patience.Token());
    try {
        co_return co_await std::move(loading);
    } catch (const std::exception& error) {
        // Asks the caller's token alone: its cancellation is passed on, while a run-out limit or a
        // failed load gives an empty result.
        ThrowIfCancelled(waiter);
        Log::Warning("HomeVideo", "The clips were not loaded: " + ErrorTypeName(error));
        co_return std::nullopt;
    }
}

void HomeVideoPlaybackController::RetryPlayback() {
    if (IsWorking())
        playback->Retry();
}

void HomeVideoPlaybackController::Prepare(const VideoClip& clip, int generation) {
    if (disabledForDevice || !player)
        return;
    LeaveClip();
    prepareClockLast = Time::Real();
    prepareDeadline = prepareClockLast + PreparationSeconds;
    prepareClockActive = IsInForeground();

    // The player's connections live as long as this object, so LeaveClip cuts off a clip by
    // deleting it.
    m_handlers = std::make_unique<QObject>();
    const QObject* handlers = m_handlers.get();
    connect(player, &IVideoPlayer::prepared, handlers, [this] { BeginPriming(); });
    connect(player, &IVideoPlayer::frameReady, handlers,
            [=, this](const QImage& frame) { TakeFrame(frame, generation); });
    connect(player, &IVideoPlayer::failed, handlers,
            [=, this](const QString& error) { HandleError(generation, error); });
    connect(player, &IVideoPlayer::ended, handlers, [=, this] {
        // The machine ignores an end while it is still preparing. Reporting an error here gives up
        // at once instead of at the deadline.
        if (primingFrame)
            HandleError(generation, "The clip ended without a picture.");
        else
            playback->Ended(generation);
    });
    player->Prepare(clip);
}

void HomeVideoPlaybackController::BeginPriming() {
    // Keeps a restored clip from starting at its very end: in a clip of 10 s, position 9.99
    // becomes 9.95; in one shorter than 0.05 s it becomes 0.
    constexpr double endMargin = 0.05;
    // The exchange clears the position, so the clip after this one starts at its beginning.
    if (const double position = std::exchange(restorePosition, 0); position > 0)
        player->Seek(std::min(position, std::max(0.0, player->Length() - endMargin)));
    pausePosition = 0;
    primingFrame = true;
    RefreshVisibility();
}

void HomeVideoPlaybackController::TakeFrame(const QImage& frame, int generation) {
    if (firstFrameReady) {
        setPicture(display, frame);
    } else if (primingFrame && EntryFrameHasPixels(frame)) {
        primingFrame = false;
        player->Pause();
        // The new picture is in place before the display gets its opacity back, so the previous
        // one does not flash up.
        setPicture(display, frame);
        setOpacity(display, originalDisplayAlpha);
        Publish(firstFrameReady, true);
        // Comes last because the machine may call Play from inside this call.
        playback->Prepared(generation);
    }
}

/// A decoder's first frames may be black or of one flat colour.
bool HomeVideoPlaybackController::EntryFrameHasPixels(const QImage& frame) {
    constexpr int side = 16;
    QElapsedTimer probing;
    probing.start();
    int hi = 0;
    int lo = 255;
    // At most 256 pixels are read, whatever the size of the clip. A null frame has no rows, so hi
    // stays 0 and the test fails.
    const QImage probe = frame.isNull() ? frame : frame.scaled(side, side);
    for (int y = 0; y < probe.height(); ++y) {
        for (int x = 0; x < probe.width(); ++x) {
            const int value = probe.pixelColor(x, y).value();
            hi = std::max(hi, value);
            lo = std::min(lo, value);
        }
    }
    ++FirstFrameProbeCount;
    FirstFrameProbeMilliseconds += double(probing.nsecsElapsed()) / 1e6;
    // Both conditions are needed: values from 4 to 9 pass, an even grey of 120 fails for its
    // spread, and 0 to 8 fails for its darkness.
    return hi >= 9 && hi - lo > 4;
}

/// Time in the background does not count.
bool HomeVideoPlaybackController::PreparationTimedOut() {
    const double now = Time::Real();
    // An interval counts only if it was in the foreground at both ends. With a deadline of 120 s
    // and the last call at 105 s, a call at 112 s in the background moves the deadline to 127 s.
    if (!prepareClockActive || !IsInForeground())
        prepareDeadline += now - prepareClockLast;
    prepareClockLast = now;
    prepareClockActive = IsInForeground();
    return prepareClockActive && now >= prepareDeadline;
}

void HomeVideoPlaybackController::Play(bool resetEffect) {
    // False when a clip goes on after a pause or a lost decoder, so that the effect continues from
    // where it stood.
    if (resetEffect)
        VideoEffect::Restart(effect);
    VideoEffect::SetFrozen(effect, false);
    LastError.clear();
    player->Play();
}

void HomeVideoPlaybackController::Pause() {
    // A player without a clip has no useful position; reading it would overwrite the place where a
    // lost decoder is to go on.
    if (player && player->IsPrepared()) {
        pausePosition = player->Position();
        player->Pause();
    }
    VideoEffect::SetFrozen(effect, true);
}

void HomeVideoPlaybackController::Stop() {
    LeaveClip();
    if (player)
        player->Stop();
}

void HomeVideoPlaybackController::LeaveClip() {
    m_handlers.reset();
    primingFrame = false;
    // The scene may be half gone.
    if (destroyed)
        return;
    Publish(firstFrameReady, false);
    setOpacity(display, 0);
    VideoEffect::SetFrozen(effect, true);
}

void HomeVideoPlaybackController::HandleError(int generation, const QString& error) {
    // The machine accepts only an error of the current generation, and calls Stop here before it
    // returns. A stale error therefore does not disable the video.
    if (destroyed || !playback->Failed(generation))
        return;
    LastError = error;
    DisableForDevice(true);
    Log::Warning("HomeVideo", "Static background enabled for this app/OS version: " + error);
}

void HomeVideoPlaybackController::DisableForDevice(bool persist) {
    if (disabledForDevice)
        return;
    // Set first, so that Prepare and RefreshVisibility do nothing if the calls below lead back to
    // them.
    Publish(disabledForDevice, true);
    UsedEntryFallback = entryPrepared = true;
    playback->SetShouldPlay(false);
    Stop();
    hide(display);
    setPicture(display, {});
    // Without persist, and in the editor, the fallback is not stored and a later run starts with
    // the video again.
    if (persist && !Setting<DevelopmentSettings>().editor) {
        Preferences::Device().Set(DeviceFallbackKey(), 1, Preferences::Plain);
        Preferences::Device().Save();
    }
}

void HomeVideoPlaybackController::OnDestroyed() {
    // Set before Dispose, which calls Stop: LeaveClip then drops the handlers but leaves display
    // and effect alone.
    destroyed = true;
    if (playback)
        playback->Dispose();
}

} // namespace Dravelin
