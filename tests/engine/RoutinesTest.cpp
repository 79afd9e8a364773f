#include "tests/engine/Probe.h"
#include "tests/support/SceneTest.h"

#include <QScopeGuard>

namespace Dravelin {
namespace {

using testing::ElementsAre;

class Routines : public SceneTest {
protected:
    Routine Steps() {
        const auto cleanUp = qScopeGuard([this] { trace += "clean-up"; });
        trace += "first";
        co_await EndOfFrame();
        trace += "end of frame";
        co_await Seconds(1);
        trace += "a second";
        co_await Until([this] { return open; });
        trace += "open";
    }

    Routine HideAndGoOn() {
        hide(owner->element());
        trace += "same step";
        co_await Steps();
        trace += "never";
    }

    Routine Fail() {
        co_await NextFrame();
        throw std::logic_error("on purpose");
    }

    Routine CatchThenFail() {
        try {
            co_await Fail();
        } catch (const std::logic_error&) {
            trace += "caught";
        }
        co_await Fail();
    }

    Probe* owner = addComponent<Probe>(Load("Item {}"));
    QStringList trace;
    bool open = false;
};

TEST_F(Routines, StepsFollowTheirWaits) {
    const RoutineHandle routine = owner->StartRoutine(Steps());
    EXPECT_THAT(trace, ElementsAre("first"));
    Advance(1);
    EXPECT_THAT(trace, ElementsAre("first", "end of frame"));
    Advance(1);
    EXPECT_EQ(trace.last(), "a second");
    open = true;
    Frames();
    EXPECT_THAT(trace.last(2), ElementsAre("open", "clean-up"));
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(Routines, GameSecondsStandStillWithTheTimeScaleAndRealOnesDoNot) {
    Time::SetScale(0);
    owner->After(Seconds(1), [&] { trace += "game"; });
    owner->After(RealSeconds(1), [&] { trace += "real"; });
    Advance(2);
    EXPECT_THAT(trace, ElementsAre("real"));
}

TEST_F(Routines, HidingEndsThemWithTheirCleanUp) {
    owner->StartRoutine(Steps());
    hide(owner->element());
    EXPECT_THAT(trace, ElementsAre("first", "clean-up"));
    EXPECT_FALSE(owner->StartRoutine(Steps()).IsRunning());
}

TEST_F(Routines, OneThatHidesItsOwnElementEndsAtItsNextWait) {
    owner->StartRoutine(HideAndGoOn());
    show(owner->element());
    Advance(2);
    EXPECT_THAT(trace, ElementsAre("same step"));
}

TEST_F(Routines, AnErrorReachesTheCallerAndThenTheLog) {
    const RoutineHandle routine = owner->StartRoutine(CatchThenFail());
    Frames(2);
    EXPECT_THAT(trace, ElementsAre("caught"));
    EXPECT_FALSE(routine.IsRunning());
    EXPECT_TRUE(Logged("on purpose"));
}

} // namespace
} // namespace Dravelin
