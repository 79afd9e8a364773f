/*
 * Decides when the home video may play and passes the answer to the playback machine. OnFrame
 * checks about every 0.1 s and catches preparations that take too long, while surface signals,
 * focus and pause changes ask for a check at once. A search through the discovery roots collects
 * the popups that can cover the page and puts a signal on each watched surface; a change in a
 * root's children makes a new search due.
 */
#include "media/video/HomeVideoPlaybackController.h"
#include "ui/dialogs/PopupWindow.h"

namespace Dravelin {

QML_COMPONENT(HomeVideoSurfaceSignal)

void HomeVideoPlaybackController::OnFrame() {
    constexpr double checkSeconds = 0.1;
    if (!IsWorking())
        return;
    // While home is hidden the search is put off, and the dirty mark stays until it is shown.
    const bool discovers = discoveryDirty && isShown(home);
    if (discovers)
        RebuildDynamicBlockers();
    if (discovers || Time::Real() >= nextVisibility) {
        nextVisibility = Time::Real() + checkSeconds;
        RefreshVisibility();
    }
    // Still needed after entry, when PrepareAsync no longer waits: a later clip can stall as well.
    if (playback->IsPreparing() && PreparationTimedOut())
        HandleError(playback->Generation(), "Video preparation timed out.");
}

bool HomeVideoPlaybackController::CanBeSeen() const {
    constexpr double faintest = 0.001;
    if (!IsActive() || !IsInForeground() || !isShown(home) || !isShown(homeContent) || !isShown(display))
        return false;
    // Opacity multiplies down the tree, so a single ancestor at 0.001 or less is enough to hide
    // the content.
    for (const QQuickItem* group = homeContent; group; group = group->parentItem())
        if (group->opacity() <= faintest)
            return false;
    return std::ranges::none_of(blockers, isShown) && std::ranges::none_of(dynamicBlockers, isShown);
}

void HomeVideoPlaybackController::RefreshVisibility() {
    if (!IsWorking() || !player)
        return;
    QElapsedTimer checking;
    checking.start();

    const bool visible = CanBeSeen();
    if (visible && firstFrameReady && !player->IsPrepared()) {
        // Must be set before DecoderLost, which leads straight to Prepare; BeginPriming later
        // seeks to this position.
        restorePosition = pausePosition;
        playback->DecoderLost();
    }
    playback->SetShouldPlay(visible);

    // The first frame is made even while the page is hidden or covered.
    if (primingFrame && IsActive() && IsInForeground())
        player->Play();
    else if (primingFrame)
        player->Pause();

    ++VisibilityChecks;
    VisibilityTicks += checking.nsecsElapsed();
}

void HomeVideoPlaybackController::RebuildDynamicBlockers() {
    // Cleared before the search, so a change reported during it brings another one.
    discoveryDirty = false;
    ++HierarchyScans;
    dynamicBlockers.clear();
    Watch(home, false);
    for (QQuickItem* page : std::as_const(blockers))
        Watch(page, false);

    for (QQuickItem* root : std::as_const(discoveryRoots)) {
        for (const PopupWindow* popup : componentsInChildren<PopupWindow>(root)) {
            QQuickItem* surface = popup->element();
            // A popup that contains the home content would otherwise count as covering the page it
            // carries.
            const bool holdsHome = surface == homeContent || surface->isAncestorOf(homeContent);
            if (holdsHome || blockers.contains(surface) || dynamicBlockers.contains(surface))
                continue;
            dynamicBlockers << surface;
            Watch(surface, false);
        }
        // Comes after the popups because Configure overwrites the flag: a root already watched as
        // a surface gets true here.
        Watch(root, true);
    }
}

void HomeVideoPlaybackController::Watch(QQuickItem* surface, bool watchChildren) {
    if (auto* signal = ensureComponent<HomeVideoSurfaceSignal>(surface))
        signal->Configure(this, watchChildren);
}

void HomeVideoPlaybackController::SetFocus(bool value) {
    focused = value;
    FollowForeground();
}

void HomeVideoPlaybackController::SetApplicationPaused(bool value) {
    applicationPaused = value;
    FollowForeground();
}

void HomeVideoPlaybackController::FollowForeground() {
    // Called only to move the clock, so that the interval ends at the moment of the change. Acting
    // on a timeout is left to OnFrame and PrepareAsync.
    if (IsWorking() && playback->IsPreparing())
        PreparationTimedOut();
    RefreshVisibility();
}

void HomeVideoSurfaceSignal::Configure(HomeVideoPlaybackController* target, bool hierarchy) {
    owner = target;
    watchChildren = hierarchy;
}

void HomeVideoSurfaceSignal::OnCreated() {
    // Connected before Watch calls Configure, so the owner is tested when the signal comes.
    connect(element(), &QQuickItem::childrenChanged, this, [this] {
        if (owner && watchChildren)
            owner->NotifyHierarchyChanged();
    });
}

void HomeVideoSurfaceSignal::OnShown() {
    if (owner)
        owner->RefreshVisibility();
}

} // namespace Dravelin
