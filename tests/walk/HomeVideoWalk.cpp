#include "core/Files.h"
#include "engine/scene/PictureItem.h"
#include "media/video/HomeVideoPlaybackController.h"
#include "media/video/MediaVideoPlayer.h"
#include "tests/support/walk/ClientWalk.h"

namespace Dravelin {
namespace {

/// The main page with the real decoder, which runs on the wall clock: the client's own stands still while it works.
class HomeVideoWalk : public ClientWalk {
protected:
    HomeVideoWalk() {
        MediaVideoPlayer::UseSystemDecoder();
        ExpectQtWarning("No RHI backend");
        // Qt 6.8 looks for a sound server, though the clips are silent.
        ExpectQtWarning("PulseAudioService");
        // Qt 6.11 tells of a broken file here, too.
        ExpectQtWarning("Could not open media");
    }

    HomeVideoPlaybackController& Video() { return *Find<HomeVideoPlaybackController>(); }
    QImage Shown() { return qobject_cast<PictureItem*>(Video().display)->Image(); }
};

TEST_F(HomeVideoWalk, TheMainPageOpensOnAMovingPictureThatRestsBehindOtherPages) {
    LaunchToLogin();
    EXPECT_FALSE(Find<HomeVideoPlaybackController>());
    SubmitLogin();
    Expect("the first clip",
           [&] { return Find<HomeVideoPlaybackController>() && Video().Playback().PrepareCommands() > 0; });
    ASSERT_TRUE(WaitFor([&] { return Video().firstFrameReady; }));
    ReachMainPage();
    const QImage first = Shown();
    EXPECT_EQ(first.size(), QSize(540, 960));
    EXPECT_TRUE(WaitFor([&] { return Shown() != first; }));
    Look("main-page-video");

    ASSERT_TRUE(WaitFor([&] { return Video().player->Position() > 0.3; }));
    Tap("settings");
    EXPECT_FALSE(Video().player->IsPlaying());
    const double rested = Video().player->Position();
    Key(Qt::Key_Back);
    ASSERT_TRUE(WaitFor([&] { return Video().player->IsPlaying(); }));
    EXPECT_GE(Video().player->Position(), rested);
    for (int turn = 0; turn < 3; ++turn) {
        const int clip = Video().Playback().CurrentIndex();
        ASSERT_TRUE(WaitFor([&] { return Video().player->Position() > 0.3; }));
        Video().player->Seek(Video().player->Length() - 0.5);
        ASSERT_TRUE(WaitFor([&] { return Video().Playback().CurrentIndex() != clip && Video().firstFrameReady; }));
        EXPECT_LT(Video().player->Position(), Video().player->Length() / 2);
    }
    Advance(1);
    Look("main-page-video-next");
}

TEST_F(HomeVideoWalk, AFileThatIsNoClipIsAFailureOfThePlayer) {
    const QString path = dataFolder.filePath("broken");
    ASSERT_TRUE(ReplaceFile(path, QByteArray("\0\0\0\x10"
                                             "ftypisom",
                                             12) +
                                      QByteArray(4096, 'x')));
    MediaVideoPlayer player;
    bool failed = false;
    QObject::connect(&player, &IVideoPlayer::failed, [&] { failed = true; });
    player.Prepare({path});
    EXPECT_TRUE(WaitFor([&] { return failed; }));
    EXPECT_FALSE(player.IsPrepared());
}

} // namespace
} // namespace Dravelin
