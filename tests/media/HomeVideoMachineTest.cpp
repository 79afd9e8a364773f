/*
 * Tests the state machine that decides which home video plays next and when, without any decoder.
 * `Playback` stands in for the output and writes down each command, while the tests supply the
 * events a decoder would send. Events carry the generation of the clip they belong to, and one
 * from an older generation must change nothing.
 */
#include "media/video/HomeVideoPlaybackMachine.h"

#include <gmock/gmock.h>

namespace Dravelin {
namespace {

/// A machine whose random choice is always the first, and the commands it gives.
struct Playback : IHomeVideoOutput<QString> {
    Playback(bool random, bool loop, int maxRepeat) : machine(*this, [](int) { return 0; }, random, loop, maxRepeat) {}

    void Prepare(const QString& clip, int) override { commands << clip; }
    void Play(bool resetEffect) override { commands << (resetEffect ? "start" : "resume"); }
    void Pause() override { commands << "pause"; }
    void Stop() override { commands << "stop"; }

    // Empties the list too, so each check sees only the commands since the last one.
    QString Take() { return std::exchange(commands, {}).join(' '); }

    // Declared before the machine, which gets a reference to this object: the list thus exists
    // before the machine is built and until after it is gone.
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
    // Four turns after the first clip give up to five entries. With two clips and a limit of 2,
    // the choice that is always first yields "a a", then the limit forces "b". A lone clip ignores
    // the limit. Without looping the order ends in one pause, and further turns add nothing.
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
    // Gives start, nothing, pause and resume: wanting it twice has no effect. Losing the decoder
    // prepares "a" anew as generation 2 but resumes, so the effect is not reset.
    for (const bool wanted : {true, true, false, true})
        machine.SetShouldPlay(wanted);
    machine.DecoderLost();
    machine.Prepared(2);
    EXPECT_EQ(playback.Take(), "start pause resume a resume");

    machine.SetShouldPlay(false);
    // An end that comes while playing is not wanted prepares nothing; "b" follows only when it is
    // wanted again.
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
    // Retrying while playing is not wanted does nothing, and wanting it afterwards does not revive
    // the clip. It takes the second retry below to prepare "a" again.
    machine.Retry();
    machine.SetShouldPlay(true);
    machine.Prepared(machine.Generation());
    EXPECT_EQ(playback.Take(), "a stop");

    machine.Retry();
    // Generation 1 failed long ago, so its events are ignored. The one stop comes from the first
    // disposal.
    machine.Prepared(1);
    machine.Ended(1);
    machine.Dispose();
    machine.Dispose();
    machine.Prepared(machine.Generation());
    EXPECT_EQ(playback.Take(), "a stop");
}

} // namespace
} // namespace Dravelin
