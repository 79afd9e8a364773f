/*
 * Runs the home page's background video with a scripted player, from the wait at entry to the
 * fallback without video. The controller gets its clips through an asset owner that outlives
 * scenes, prepares the player, and lets the entry go on once a frame with real content arrives or
 * video is given up. Tests play the decoder's part by finishing preparation and emitting frames or
 * failures. `ShowScene` acts as a restart: it replaces the controller and the player, but the
 * loaded clips and the device's preferences remain.
 */
#include "assets/DevelopmentSettings.h"
#include "core/Setting.h"
#include "core/storage/Preferences.h"
#include "media/video/HomeVideoAssetOwner.h"
#include "media/video/HomeVideoPlaybackController.h"
#include "settings/ClientSettings.h"
#include "tests/media/MediaTest.h"
#include "tests/support/media/ScriptedVideoPlayer.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// One pixel of the probe's grid is `bright`, the others are `dark`.
QImage Frame(int dark, int bright) {
    QImage frame(16, 16, QImage::Format_RGB32);
    frame.fill(qRgb(0, dark, 0));
    frame.setPixel(3, 3, qRgb(0, 0, bright));
    return frame;
}

class HomeVideo : public MediaTest {
protected:
    HomeVideo() {
        art->Add("home-video/0", VideoClip{"first"});
        art->Add("home-video/1", VideoClip{"second"});
        ShowScene();
    }

    // The owner survives the scene and would keep its leases into the next test.
    ~HomeVideo() override { destroy(HomeVideoAssetOwner::instance); }

    void ShowScene() {
        Show(R"(
            Item {
                objectName: "fader"
                TitledPage { id: page; objectName: "home"; Picture { id: picture } }
            }
            Item { id: cover; objectName: "cover"; visible: false }
            ModalDialog { objectName: "dialog"; visible: false }
            NumberAnimation { id: drift; target: picture; property: "x"; from: 0; to: 100; duration: 100000 }
            HomeVideoPlaybackController {
                hub: serviceHub; player: ScriptedVideoPlayer {} display: picture; effect: drift; home: page
                blockers: [cover]; discoveryRoots: [Stage.safeArea]; randomMode: false
            })");
        // Both pointers belong to the scene just loaded; those from an earlier `ShowScene` must no
        // longer be used.
        video = Find<HomeVideoPlaybackController>();
        player = qobject_cast<ScriptedVideoPlayer*>(video->player);
    }

    Completion<> BeginEntry() {
        const auto entry = Share(video->PrepareAsync(assets.get(), waiter.Token()));
        // Gives the clips time to arrive, so that the player has been asked to prepare when this
        // returns.
        Frames(3);
        return entry;
    }

    void ShowFirstFrame() {
        player->FinishPreparing();
        // The player has to be prepared first, and the frame needs enough contrast to count as a
        // real picture.
        emit player->frameReady(Frame(0, 200));
        Frames(2);
    }

    void Play() {
        BeginEntry();
        ShowFirstFrame();
    }

    static bool IsGivenUpOnTheDevice() {
        return Preferences::Device().Has(HomeVideoPlaybackController::DeviceFallbackKey());
    }

    HomeVideoPlaybackController* video = nullptr;
    ScriptedVideoPlayer* player = nullptr;
    CancellationSource waiter;
};

TEST_F(HomeVideo, TheEntryWaitsForAFrameWithRealPixelsEvenBehindAHiddenPage) {
    hide(Element("home"));
    const auto entry = BeginEntry();
    player->FinishPreparing();
    // Two limits apply: the bright pixel must exceed 8 and differ from the others by more than 4.
    // 0 and 8 fail the first, 100 and 104 the second, while 4 and 9 just pass both.
    for (const QImage& blank : {QImage(), Frame(0, 0), Frame(0, 8), Frame(100, 104)})
        emit player->frameReady(blank);
    Frames(2);
    // The entry needs a frame, so the player runs behind the hidden page until it has one and
    // rests afterwards.
    EXPECT_TRUE(player->isPlaying);
    EXPECT_FALSE(entry.IsDone() || video->IsReady());
    EXPECT_EQ(video->display->opacity(), 0);

    emit player->frameReady(Frame(4, 9));
    Frames(2);
    EXPECT_TRUE(entry.IsDone() && video->IsReady());
    EXPECT_FALSE(player->isPlaying || video->UsedEntryFallback);
    EXPECT_EQ(video->display->opacity(), 1);

    show(Element("home"));
    Frames();
    EXPECT_TRUE(player->isPlaying);
    player->End();
    EXPECT_THAT(player->preparedClips, ElementsAre("first", "second"));
    // The picture is hidden again until the second clip has delivered a frame of its own.
    EXPECT_EQ(video->display->opacity(), 0);
}

TEST_F(HomeVideo, ItRestsAtOnceWhileNobodyCanSeeIt) {
    Play();
    const std::function<void(bool)> covers[] = {
        [&](bool on) { setShown(Element("cover"), on); }, [&](bool on) { setShown(Element("dialog"), on); },
        [&](bool on) { setShown(Element("home"), !on); }, [&](bool on) { video->SetFocus(!on); },
        [&](bool on) { stage->SetPaused(on); },           [&](bool on) { video->SetEnabled(!on); },
    };
    // No frame passes between a change and its check, so the player must react at once. The effect
    // halts in the same place and moves on from there.
    for (const auto& cover : covers) {
        cover(true);
        EXPECT_FALSE(player->isPlaying) << &cover - covers;
        const double drift = video->display->x();
        Advance(0.2);
        EXPECT_EQ(video->display->x(), drift);
        cover(false);
        EXPECT_TRUE(player->isPlaying) << &cover - covers;
        Advance(0.2);
        EXPECT_GT(video->display->x(), drift);
    }

    for (const double opacity : {0.001, 0.0011}) {
        setOpacity(Element("fader"), opacity);
        // Opacity is noticed only after a short while, unlike the changes above. 0.001 still
        // counts as hidden, 0.0011 as visible.
        Advance(0.15);
        EXPECT_EQ(player->isPlaying, opacity > 0.001);
    }
    // All these changes are handled without searching the scene for dialogs again.
    EXPECT_EQ(video->HierarchyScans, 1);

    QQuickItem* late = instantiate("Ui/containers/ModalDialog", stage->SafeArea());
    // A dialog created later under the discovery root is found within a frame; its removal takes
    // effect immediately.
    Frames();
    EXPECT_FALSE(player->isPlaying);
    destroy(late);
    EXPECT_TRUE(player->isPlaying);
}

TEST_F(HomeVideo, ALostDecoderGoesOnWhereItWasPausedButNotAtTheVeryEnd) {
    Play();
    for (const auto& [paused, restored] : {std::pair(2.5, 2.5), {6.0, 5.95}}) {
        // The position is set before the pause, which is when it is remembered; the decoder is
        // then lost while paused. 2.5 is restored exactly, but 6.0 becomes 5.95, so that a little
        // of the clip is left to play.
        player->position = paused;
        stage->SetPaused(true);
        player->Stop();
        stage->SetPaused(false);
        ShowFirstFrame();
        EXPECT_DOUBLE_EQ(player->position, restored);
        EXPECT_TRUE(player->isPlaying);
    }
    EXPECT_THAT(player->preparedClips, ElementsAre("first", "first", "first"));
}

TEST_F(HomeVideo, ADecoderThatNeverAnswersIsGivenUpAfterTwentySecondsInTheForeground) {
    const auto entry = BeginEntry();
    Advance(15, 1);
    stage->SetPaused(true);
    // Time in the background does not count: 15 and 4 seconds make 19, still below the limit of
    // 20, and two more exceed it.
    Advance(60, 5);
    stage->SetPaused(false);
    Advance(4, 1);
    EXPECT_FALSE(entry.IsDone());
    Advance(2, 0.5);
    EXPECT_TRUE(entry.IsDone() && video->IsReady() && video->UsedEntryFallback && video->disabledForDevice);
    EXPECT_FALSE(IsGivenUpOnTheDevice()) << "A developer's machine tries again.";
}

TEST_F(HomeVideo, AfterAnErrorThisVersionDoesWithoutVideoAndTheNextTriesAgain) {
    // Only outside the editor is a failure remembered on the device, which the restart below
    // depends on.
    Setting<DevelopmentSettings>().editor = false;
    Play();
    emit player->failed("broken");
    EXPECT_FALSE(player->isPrepared || isShown(video->display));
    EXPECT_TRUE(Logged("[HomeVideo] Static background enabled for this app/OS version: broken"));

    ShowScene();
    // The remembered failure lets the entry through at once, without touching the player.
    EXPECT_TRUE(BeginEntry().IsDone());
    EXPECT_THAT(player->preparedClips, IsEmpty());

    Setting<ClientSettings>().version = "9.9";
    ShowScene();
    Play();
    EXPECT_TRUE(player->isPlaying);
    // Three scenes, but each clip was loaded once, because the owner kept them.
    EXPECT_THAT(art->loads, ElementsAre("home-video/0", "home-video/1"));
}

TEST_F(HomeVideo, TheEntryGoesOnWithoutADecoderOrTheClips) {
    // In the editor nothing would be remembered anyway, and the check for the device's mark would
    // prove nothing.
    Setting<DevelopmentSettings>().editor = false;
    const Action mishaps[] = {[&] { player->isAvailable = false; }, [&] { art->failing << "home-video/1"; },
                              [&] { art->Hold(); }};
    for (const Action& mishap : mishaps) {
        ShowScene();
        // Comes after `ShowScene`, since the first mishap has to strike the new player. None of
        // them is the decoder's failure, so the next start may try again.
        mishap();
        Await(video->PrepareAsync(assets.get(), {}));
        EXPECT_TRUE(video->IsReady() && video->UsedEntryFallback);
        EXPECT_FALSE(IsGivenUpOnTheDevice());
    }
    art->failing.clear();
    art->Release();
    Frames(3);
    // Clips that arrive after the entry gave up on them are not played any more.
    EXPECT_THAT(player->preparedClips, IsEmpty());
}

TEST_F(HomeVideo, AWindowWithoutTheFocusEntersAndGetsItsVideoLater) {
    video->SetFocus(false);
    EXPECT_TRUE(BeginEntry().IsDone());
    // Three times the decoder's limit, yet without the focus it does not run and video is not
    // given up.
    Advance(60, 5);
    video->SetFocus(true);
    ShowFirstFrame();
    EXPECT_TRUE(player->isPlaying);
}

TEST_F(HomeVideo, TheEntryEndsWithAnErrorForWrongClipsOrWhenItIsAbandoned) {
    video->SetResourceSource([](AssetDeliveryService*, CancellationToken) -> Task<QList<VideoClip>> {
        co_return QList<VideoClip>{{"only"}};
    });
    EXPECT_EQ(ErrorText(*this, video->PrepareAsync(assets.get(), {})), "Both home videos are required.");

    video->SetResourceSource({});
    const auto cancelled = BeginEntry();
    waiter.Cancel();
    // A cancelled source stays cancelled, so the second entry needs a new one; otherwise it would
    // end for the wrong reason.
    waiter = {};
    const auto orphaned = BeginEntry();
    destroy(video);
    Frames(3);
    ASSERT_TRUE(cancelled.IsDone() && orphaned.IsDone());
    EXPECT_THROW(cancelled.Result(), OperationCancelled);
    EXPECT_THROW(orphaned.Result(), OperationCancelled);
}

// Built on `RoomTest` because `MediaTest` puts its own asset service into the hub, and here the
// hub's own way of keeping one is tested.
class RetainedVideos : public RoomTest {
protected:
    static ServiceHub& Hub() { return *ServiceHub::Instance; }
    void ShowHub() { LoadNetworkScene("ServiceHub {}", "import Dravelin.Services"); }
};

TEST_F(RetainedVideos, TheServiceAndItsClipsOutliveTheSceneButNotAnotherCatalogue) {
    ShowHub();
    AssetDeliveryService* service = Hub().AssetDelivery();
    EXPECT_EQ(Await(HomeVideoAssetOwner::GetOrCreate(&Hub(), service).PrepareAsync({})).size(), 2);

    ShowHub();
    ASSERT_EQ(Hub().AssetDelivery(), service);
    // The two leases belong to the owner, not to the scene that was replaced.
    EXPECT_EQ(service->LeaseCount(), 2);

    // The new hub expects another catalogue, and the owner refuses to mix its clips with it.
    Setting<AssetDeliveryOptions>().ExpectedCatalogVersion = "another";
    ShowHub();
    EXPECT_THAT([] { HomeVideoAssetOwner::GetOrCreate(&Hub(), Hub().AssetDelivery()); },
                testing::ThrowsMessage<std::logic_error>(testing::StartsWith("Restart the application")));
}

} // namespace
} // namespace Dravelin
