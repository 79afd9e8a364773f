#include "media/video/HomeVideoPlaybackMachine.h"
#include "media/video/VideoPlaylistPlayer.h"
#include "tests/media/ScriptedVideoPlayer.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A machine whose random choice is always the first, and the commands it gives.
struct Playback : IHomeVideoOutput<QString> {
    Playback(bool random, bool loop, int maxRepeat) : machine(*this, [](int) { return 0; }, random, loop, maxRepeat) {}

    void Prepare(const QString& clip, int) override { commands << clip; }
    void Play(bool resetEffect) override { commands << (resetEffect ? "start" : "resume"); }
    void Pause() override { commands << "pause"; }
    void Stop() override { commands << "stop"; }

    QString Take() { return std::exchange(commands, {}).join(' '); }

    QStringList commands;
    HomeVideoPlaybackMachine<QString> machine;
};

TEST(HomeVideoMachine, TheOrderOfTheClips) {
    const struct {
        bool random, loop;
        int maxRepeat;
        QStringList clips;
        QString order;
    } cases[] = {
        {true, true, 1, {"a", "b"}, "a b a b a"},
        {true, true, 2, {"a", "b"}, "a a b a a"},
        {true, true, 0, {"a"}, "a a a a a"},
        {true, false, 1, {"a"}, "a pause"},
        {false, true, 1, {"a", "b", "c"}, "a b c a b"},
        {false, false, 1, {"a", "b"}, "a b pause"},
    };
    for (const auto& [random, loop, maxRepeat, clips, order] : cases) {
        Playback playback(random, loop, maxRepeat);
        playback.machine.SetShouldPlay(true);
        playback.machine.SetClips(clips);
        for (int turn = 0; turn < 4; ++turn) {
            playback.machine.Prepared(playback.machine.Generation());
            playback.machine.Ended(playback.machine.Generation());
        }
        EXPECT_EQ(playback.Take().remove(" start"), order);
    }
}

TEST(HomeVideoMachine, ItPlaysOnlyWhenWantedAndResetsTheEffectOnlyForANewClip) {
    Playback playback(false, true, 1);
    auto& machine = playback.machine;
    machine.SetShouldPlay(true);
    machine.SetClips({"a", "b"});
    machine.SetShouldPlay(false);
    machine.Prepared(1);
    EXPECT_EQ(playback.Take(), "a pause");
    for (const bool wanted : {true, true, false, true})
        machine.SetShouldPlay(wanted);
    machine.DecoderLost();
    machine.Prepared(2);
    EXPECT_EQ(playback.Take(), "start pause resume a resume");

    machine.SetShouldPlay(false);
    machine.Ended(2);
    EXPECT_EQ(playback.Take(), "pause");
    machine.SetShouldPlay(true);
    EXPECT_EQ(playback.Take(), "b");
}

TEST(HomeVideoMachine, EventsOfAFailedReplacedOrDisposedClipChangeNothing) {
    Playback playback(false, true, 1);
    auto& machine = playback.machine;
    EXPECT_THROW(machine.SetClips({}), std::invalid_argument);
    EXPECT_THROW(machine.SetClips({"a", ""}), std::invalid_argument);
    machine.SetClips({"a", "b"});
    EXPECT_THROW(machine.SetClips({"c"}), std::logic_error);
    EXPECT_TRUE(machine.Failed(1));
    EXPECT_FALSE(machine.Failed(1));
    machine.Retry();
    machine.SetShouldPlay(true);
    machine.Prepared(machine.Generation());
    EXPECT_EQ(playback.Take(), "a stop");

    machine.Retry();
    machine.Prepared(1);
    machine.Ended(1);
    machine.Dispose();
    machine.Dispose();
    machine.Prepared(machine.Generation());
    EXPECT_EQ(playback.Take(), "a stop");
}

class Playlist : public SceneTest {
protected:
    void Show(const QString& component) {
        Load(QString(R"(import Dravelin.Media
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
