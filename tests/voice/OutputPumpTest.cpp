#include "core/Time.h"
#include "tests/support/ScriptedVoiceDevices.h"
#include "tests/support/core/CoreTest.h"
#include "voice/devices/SharedVoiceOutputPump.h"

namespace Dravelin {
namespace {

class SharedVoiceOutputPumpTest : public CoreTest {
public:
    SharedVoiceOutputPumpTest() {
        pump.emplace(
            devices->MakeOutput(SharedVoiceRoute::Speaker),
            [this](std::span<float> frame) {
                std::ranges::fill(frame, level.load());
                ++rendered;
            },
            SharedVoiceRoute::Speaker);
    }
    /// Lets the pump play until the condition holds.
    bool PlayUntil(const std::function<bool()>& condition) {
        return WaitFor([&] {
            Advance(0.02);
            return condition();
        });
    }

    std::shared_ptr<ScriptedVoiceDevices> devices = std::make_shared<ScriptedVoiceDevices>();
    std::atomic<float> level = 1;
    std::atomic<int> rendered = 0;
    std::optional<SharedVoiceOutputPump> pump;
};

TEST_F(SharedVoiceOutputPumpTest, PlaysAFrameEvery20MillisecondsAndNoneInABurst) {
    ASSERT_TRUE(WaitFor([&] { return rendered == 1; }));
    for (const int frame : {2, 3}) {
        Advance(0.02);
        ASSERT_TRUE(WaitFor([&] { return rendered == frame; }));
    }
    Advance(0.4, 0.4);
    ASSERT_TRUE(WaitFor([&] { return rendered == 4; }));
    Advance(0.02);
    ASSERT_TRUE(WaitFor([&] { return rendered == 5; }));
    EXPECT_EQ(pump->ActualRoute(), SharedVoiceRoute::Speaker);
}

TEST_F(SharedVoiceOutputPumpTest, RestsAfterASilenceUntilSpeechIsOnItsWay) {
    constexpr double longestSilence = std::chrono::duration<double>(SharedVoiceOutputPump::LongestSilence).count();
    const auto rendersAfter = [this](double seconds, int frames) {
        Advance(seconds, seconds);
        return WaitFor([&] { return rendered == frames; });
    };
    ASSERT_TRUE(rendersAfter(0, 1));
    ASSERT_TRUE(rendersAfter(0.8 * longestSilence, 2));
    ASSERT_TRUE(rendersAfter(0.8 * longestSilence, 3)) << "something was heard";
    level = 0;
    ASSERT_TRUE(rendersAfter(0.02, 4));
    Advance(longestSilence + 1, longestSilence + 1);
    Advance(1);
    EXPECT_EQ(rendered, 4);
    pump->Resume();
    EXPECT_TRUE(rendersAfter(0, 5));
    EXPECT_TRUE(rendersAfter(0.02, 6));

    Advance(longestSilence + 1, longestSilence + 1);
    ASSERT_TRUE(pump->SetRoute(SharedVoiceRoute::Earpiece));
    EXPECT_TRUE(PlayUntil([&] { return pump->ActualRoute() == SharedVoiceRoute::Earpiece; }));
}

TEST_F(SharedVoiceOutputPumpTest, ARefusedRouteIsToldOnceAndTheOldOneKept) {
    devices->refusedRoutes = {SharedVoiceRoute::Bluetooth};
    ASSERT_TRUE(pump->SetRoute(SharedVoiceRoute::Bluetooth));
    std::optional<SharedVoiceRoute> kept;
    ASSERT_TRUE(PlayUntil([&] { return (kept = pump->TakeRouteFailure()).has_value(); }));
    EXPECT_EQ(kept, SharedVoiceRoute::Speaker);
    EXPECT_EQ(pump->TakeRouteFailure(), std::nullopt);

    ASSERT_TRUE(pump->SetRoute(SharedVoiceRoute::Earpiece));
    EXPECT_TRUE(PlayUntil([&] { return pump->ActualRoute() == SharedVoiceRoute::Earpiece; }));
    EXPECT_TRUE(pump->RouteConfirmed());
    EXPECT_STREQ(pump->LastError(), "");
}

TEST_F(SharedVoiceOutputPumpTest, EndsWithItsDevice) {
    devices->outputWorks = false;
    ASSERT_TRUE(PlayUntil([&] { return *pump->LastError() != 0; }));
    EXPECT_STREQ(pump->LastError(), "CommunicationOutputUnavailable");
    EXPECT_TRUE(WaitFor([&] { return !pump->SetRoute(SharedVoiceRoute::Earpiece); }));
    pump.reset();
    EXPECT_EQ(devices->outputs, 0);
}

TEST_F(SharedVoiceOutputPumpTest, ForgetsWhatTheDeviceHasNotPlayed) {
    ASSERT_TRUE(WaitFor([&] { return rendered == 1; }));
    pump->Flush();
    EXPECT_TRUE(WaitFor([&] { return devices->flushes == 1; }));
    EXPECT_TRUE(devices->TakePlayed().empty());
}

} // namespace
} // namespace Dravelin
