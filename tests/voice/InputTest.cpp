#include "tests/support/ScriptedVoiceDevices.h"
#include "tests/support/core/CoreTest.h"
#include "voice/capture/SharedVoiceInput.h"

namespace Dravelin {
namespace {

using Status = ISharedVoiceCapture::Status;
using Result = ISharedVoiceCaptureSource::Result;

class SharedVoiceInputTest : public CoreTest {
public:
    std::shared_ptr<ScriptedVoiceDevices> devices = std::make_shared<ScriptedVoiceDevices>();
    std::optional<SharedVoiceInput> input{std::in_place, devices, SharedVoiceInputOptions()};
    std::array<float, 960> frame{};
};

TEST_F(SharedVoiceInputTest, TellsWhatItWaitsForAndGoesOnFromThere) {
    const auto refuses = [&](const char* error) {
        EXPECT_FALSE(input->Start(true));
        EXPECT_FALSE(input->IsRunning());
        EXPECT_EQ(input->CreateThreadSource(), nullptr);
        EXPECT_STREQ(input->LastError(), error);
    };
    devices->isReleased = false;
    refuses("MicrophoneReleasePending");
    devices->isReleased = true;
    devices->routeStatus = Status::Pending;
    refuses("AudioRoutePreparing");
    EXPECT_TRUE(input->IsPreparingRoute());
    devices->routeStatus = Status::MustRelease;
    refuses("MicrophoneReleasePending");
    EXPECT_EQ(devices->microphones, 0);
    devices->routeStatus = Status::Failed;
    refuses("AudioRouteStartFailed");
    EXPECT_EQ(devices->microphones, 0);
    devices->routeStatus = Status::Done;
    devices->mayRecord = false;
    refuses("MicrophonePermissionRequired");
    EXPECT_EQ(devices->permissionRequests, 1);
    devices->mayRecord = true;
    devices->startStatus = Status::Pending;
    refuses("MicrophoneStartPending");
    devices->startStatus = Status::Failed;
    refuses("MicrophoneStartFailed");
    EXPECT_TRUE(input->IsRoutePrepared());
    devices->startStatus = Status::Done;
    EXPECT_TRUE(input->Start(true));
    EXPECT_STREQ(input->LastError(), "");
}

TEST_F(SharedVoiceInputTest, NothingIsReadOnceItHasStopped) {
    ASSERT_TRUE(input->Start(true));
    auto source = input->CreateThreadSource();
    ASSERT_TRUE(source);
    EXPECT_EQ(input->CreateThreadSource(), nullptr);
    devices->Speak(2, 0.25f);
    EXPECT_EQ(source->Read(frame), Result::Frame);
    EXPECT_EQ(frame.back(), 0.25f);

    input->Stop();
    EXPECT_EQ(source->Read(frame), Result::Ended);
    EXPECT_FALSE(source->IsRunning());
    EXPECT_FALSE(input->Start(true));
    EXPECT_STREQ(input->LastError(), "MicrophoneReleasePending");

    // What was recorded before the next opening does not belong to it.
    source.reset();
    ASSERT_TRUE(input->Start(true));
    source = input->CreateThreadSource();
    EXPECT_EQ(source->Read(frame), Result::NothingYet);
    devices->Speak(1);
    input.reset();
    EXPECT_EQ(source->Read(frame), Result::Ended);
    EXPECT_EQ(devices->microphones, 0);
}

TEST_F(SharedVoiceInputTest, ChangesOfGainAndRouteReachTheMicrophone) {
    EXPECT_THROW(input->SetGain(true, 16.5f), std::invalid_argument);
    input->SetGain(true, 16);
    input->SetHardwareAgc(false);
    ASSERT_TRUE(input->SetRoute(SharedVoiceRoute::Earpiece));
    ASSERT_TRUE(input->Start(true));
    EXPECT_EQ(devices->microphoneOptions.GainMultiplier, 16);
    EXPECT_TRUE(devices->microphoneOptions.AdaptiveGain);
    EXPECT_FALSE(devices->microphoneOptions.HardwareAgc);
    EXPECT_EQ(devices->microphoneOptions.Route, SharedVoiceRoute::Earpiece);
    input->SetHardwareAgc(true);
    EXPECT_TRUE(devices->microphoneOptions.HardwareAgc);
    devices->microphoneRouteWorks = false;
    EXPECT_FALSE(input->SetRoute(SharedVoiceRoute::Speaker));
    EXPECT_STREQ(input->LastError(), "AudioRouteUnavailable");
}

} // namespace
} // namespace Dravelin
