#include "kept/media/VideoPlaylistPlayer.h"
#include "tests/support/SceneTest.h"
#include "tests/support/media/ScriptedVideoPlayer.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Playlist : public SceneTest {
protected:
    void Show(const QString& component) {
        Load(QString(R"(import Dravelin.Kept
            import Dravelin.Media
            Item {
                id: root
                property int starts
                ScriptedVideoPlayer {}
                NumberAnimation { id: effect; target: root; property: "x"; duration: 9000; onStarted: ++root.starts }
                %1
            })")
                 .arg(component));
        player = componentOf<ScriptedVideoPlayer>(stage->Scene());
        list = Find<VideoPlaylistPlayer>();
    }

    /// The clips that were prepared, after at most that many have played.
    QString PlayThrough(int turns) {
        for (int turn = 0; turn < turns && player->preparedClips.size() > turn; ++turn) {
            player->FinishPreparing();
            player->End();
        }
        return player->preparedClips.join("");
    }

    int EffectStarts() { return valueOf(stage->Scene(), "starts").toInt(); }

    ScriptedVideoPlayer* player = nullptr;
    VideoPlaylistPlayer* list = nullptr;
};

TEST_F(Playlist, TheOrderOfTheClips) {
    const std::pair<QString, QString> cases[] = {
        {"clips: ['a', 'b', 'c']", "abcab"},
        {"clips: ['a', 'b', 'c']; loopPlaylist: false", "abc"},
        {"clips: ['', 'b', '', 'd']", "bdbdb"},
        {"clips: ['a']", "aaaaa"},
        {"clips: ['a']; loopSingleClip: false", "a"},
        {"clips: ['', 'b']; playMode: VideoPlaylistPlayer.Random", "bbbbb"},
        {"clips: ['a']; playOnStart: false", ""},
    };
    for (const auto& [settings, order] : cases) {
        Show("VideoPlaylistPlayer { " + settings + " }");
        EXPECT_EQ(PlayThrough(4), order) << settings.toStdString();
    }
}

TEST_F(Playlist, ALoopingListOfMissingClipsStopsAfterOnePass) {
    for (const QStringList& clips : {QStringList{"", "", ""}, QStringList{""}}) {
        Show("VideoPlaylistPlayer { playOnStart: false }");
        const qsizetype before = LogLines().size();
        list->SetClips(clips);
        list->Play();
        EXPECT_EQ(LogLines().mid(before).filter("is null.").size(), clips.size());
        EXPECT_THAT(player->preparedClips, IsEmpty());
    }
}

TEST_F(Playlist, AtRandomAClipComesOnlySoOftenInARow) {
    Show("VideoPlaylistPlayer { clips: ['a', 'b']; playMode: VideoPlaylistPlayer.Random; maxSameClipRepeatInRow: 2 }");
    const QString order = PlayThrough(200);
    EXPECT_TRUE(order.contains("aa") || order.contains("bb"));
    EXPECT_FALSE(order.contains("aaa") || order.contains("bbb"));
}

TEST_F(Playlist, ChoicesByHandWrapAndAStopHoldsBackThePreparedClip) {
    Show("VideoPlaylistPlayer { clips: ['a', 'b', 'c']; loopPlaylist: false; animator: effect }");
    list->Previous();
    list->Next();
    list->PlayClipByIndex(3);
    EXPECT_THAT(player->preparedClips, ElementsAre("a", "c", "a"));
    list->StopPlayback();
    player->FinishPreparing();
    EXPECT_FALSE(list->IsPlaying());

    list->PlayClipByIndex(1);
    player->FinishPreparing();
    list->Pause();
    EXPECT_FALSE(list->IsPlaying());
    list->Resume();
    EXPECT_TRUE(list->IsPlaying());
    EXPECT_EQ(EffectStarts(), 1);
}

TEST_F(Playlist, ALoopingVideoRestartsItsAnimationAtEachTurn) {
    Show("VideoLoopAnimatorReset { animator: effect }");
    EXPECT_TRUE(player->isLooping);
    player->End();
    player->End();
    EXPECT_EQ(EffectStarts(), 2);
}

} // namespace
} // namespace Dravelin
