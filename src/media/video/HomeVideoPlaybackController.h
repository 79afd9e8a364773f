#pragma once

#include "assets/AssetEntryWarmup.h"
#include "media/video/HomeVideoPlaybackMachine.h"
#include "media/video/IVideoPlayer.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

/// Plays the home clips behind the main page while somebody can see them. The display never shows a clip before a real
/// frame of it has come; where the video fails it is given up, and what lies under the display remains. As an entry
/// warm-up it has the first frame ready when the page opens, so it must stand outside that page.
class HomeVideoPlaybackController : public Component, public IAssetEntryWarmup, private IHomeVideoOutput<VideoClip> {
    Q_OBJECT
    REFERENCE(Dravelin::ServiceHub, hub)
    REFERENCE(Dravelin::IVideoPlayer, player)
    /// Gets the frames as its `image`.
    ELEMENT(display)
    /// An animation that starts anew with each clip, and stands still when the video does.
    REFERENCE(QObject, effect)
    ELEMENT(home)
    ELEMENT(homeContent)
    /// Pages that cover the home page while they are shown. So does every PopupWindow below the discovery roots.
    ELEMENTS(blockers)
    ELEMENTS(discoveryRoots)
    SETTING(bool, randomMode, true)
    SETTING(bool, loopPlaylist, true)
    SETTING(int, maxSameRepeat, 1)
    SHOWN_VALUE(bool, firstFrameReady, false)
    SHOWN_VALUE(bool, disabledForDevice, false)

public:
    using Machine = HomeVideoPlaybackMachine<VideoClip>;
    using ResourceSource = std::function<Task<QList<VideoClip>>(AssetDeliveryService*, CancellationToken)>;

    /// For loading the clips, and again for each first frame.
    static constexpr double PreparationSeconds = 20;

    static QString DeviceFallbackKey();

    bool IsReady() const override { return entryPrepared && !destroyed; }
    Task<> PrepareAsync(AssetDeliveryService* assets, CancellationToken waiter) override;
    void SetResourceSource(ResourceSource source);
    void RetryPlayback();
    const Machine& Playback() const { return *playback; }

    void RefreshVisibility();
    void NotifyHierarchyChanged() { discoveryDirty = true; }
    void SetFocus(bool value);
    void SetApplicationPaused(bool value);

    bool UsedEntryFallback = false;
    QString LastError;
    int FirstFrameProbeCount = 0;
    double FirstFrameProbeMilliseconds = 0;
    qint64 VisibilityChecks = 0;
    /// In nanoseconds.
    qint64 VisibilityTicks = 0;
    int HierarchyScans = 0;

protected:
    void OnCreated() override { Initialize(); }
    void OnShown() override { RefreshVisibility(); }
    void OnHidden() override { RefreshVisibility(); }
    void OnFrame() override;
    void OnPaused(bool paused) override { SetApplicationPaused(paused); }
    void OnDestroyed() override;

private:
    void Prepare(const VideoClip& clip, int generation) override;
    void Play(bool resetEffect) override;
    void Pause() override;
    void Stop() override;

    void Initialize();
    Task<std::optional<QList<VideoClip>>> LoadClipsAsync(AssetDeliveryService* assets, CancellationToken waiter);
    void LeaveClip();
    void BeginPriming();
    void TakeFrame(const QImage& frame, int generation);
    bool EntryFrameHasPixels(const QImage& frame);
    bool PreparationTimedOut();
    void HandleError(int generation, const QString& error);
    void DisableForDevice(bool persist);

    bool IsWorking() const { return playback && !destroyed && !disabledForDevice; }
    bool IsInForeground() const { return focused && !applicationPaused; }
    bool CanBeSeen() const;
    void RebuildDynamicBlockers();
    void Watch(QQuickItem* surface, bool watchChildren);
    void FollowForeground();

    std::optional<Machine> playback;
    ResourceSource resourceSource;
    /// Receives the player's events of the current preparation.
    std::unique_ptr<QObject> m_handlers;
    QList<QPointer<QQuickItem>> dynamicBlockers;

    bool destroyed = false;
    bool focused = false;
    bool applicationPaused = false;
    bool discoveryDirty = true;
    bool entryPrepared = false;
    bool primingFrame = false;
    bool prepareClockActive = false;
    double prepareClockLast = 0;
    double prepareDeadline = 0;
    double nextVisibility = 0;
    double pausePosition = 0;
    /// Where to go on, once a lost decoder is prepared again.
    double restorePosition = 0;
    double originalDisplayAlpha = 1;
};

/// Tells the controller at once when its element is shown or hidden, or gets other children.
class HomeVideoSurfaceSignal : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::HomeVideoPlaybackController, owner)
    SETTING(bool, watchChildren, false)

public:
    void Configure(HomeVideoPlaybackController* target, bool hierarchy);

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override { OnShown(); }
};

} // namespace Dravelin
