#include "engine/sound/AndroidNativeSound.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using Hooks = SharedVoiceLegacyHooks;

class AndroidNativeSoundTest : public SceneTest {
public:
    AndroidNativeSoundTest() {
        Load("Item { AndroidNativeSound { sliderVolumeGain: slider } Item { id: slider; property real value: 2 } }");
        sound = AndroidNativeSound::instance;
    }
    ~AndroidNativeSoundTest() override {
        Hooks::IsSelected = nullptr;
        Hooks::Capture = nullptr;
        Hooks::Gain = nullptr;
        Hooks::Multiplier = nullptr;
        Hooks::LegacyReady = nullptr;
    }

    AndroidNativeSound* sound = nullptr;
};

TEST_F(AndroidNativeSoundTest, TheNewerVoiceTakesWhatIsAskedOfTheMicrophoneWhileItIsInUse) {
    sound->StartMic();
    EXPECT_TRUE(phone->voice->pluginRecords);
    EXPECT_TRUE(sound->isRecording());
    sound->SetMicBoost(3);
    sound->SuspendLegacyCaptureForSharedVoice();
    EXPECT_FALSE(phone->voice->pluginRecords);

    QList<float> taken;
    Hooks::IsSelected = [] { return true; };
    Hooks::Capture = [](bool) { return true; };
    Hooks::Gain = [&](bool, float multiplier) {
        taken += multiplier;
        return true;
    };
    Hooks::Multiplier = [] { return 1.1f; };
    sound->StartMic();
    EXPECT_FALSE(phone->voice->pluginRecords);
    EXPECT_FALSE(sound->isRecording());
    sound->SetMicBoost(4);
    sound->SwitchAutoGain();
    EXPECT_EQ(taken, QList({4.0f, 1.1f}));
    EXPECT_FLOAT_EQ(sound->GetMicBoost(), 1.1f);
    Hooks::IsSelected = nullptr;
    EXPECT_EQ(sound->GetMicBoost(), 3);

    Hooks::LegacyReady = [] { return false; };
    sound->StartMic();
    EXPECT_FALSE(sound->isRecording());
}

TEST_F(AndroidNativeSoundTest, CopiesNoMoreThanThereIsRoomFor) {
    phone->voice->SpeakIntoRing(std::vector{0.2f, -0.7f, 0.5f});
    EXPECT_EQ(sound->GetPosition(), 3);
    std::array<float, 3> few{0, 0, 9};
    sound->GetData(std::span(few).first(2));
    EXPECT_THAT(few, testing::ElementsAre(0.2f, -0.7f, 9));
    std::vector<float> many(50'000);
    sound->GetData(many);
    EXPECT_FLOAT_EQ(AndroidNativeSound::ComputeLevel(many, 0, many.size()), 0.7f);
    EXPECT_FLOAT_EQ(AndroidNativeSound::ComputeLevel(many, 2, 3), 0.5f);
    EXPECT_EQ(AndroidNativeSound::ComputeLevel(many, 3, 1), 0);
}

TEST_F(AndroidNativeSoundTest, TheSliderGetsItsOwnValueBackAfterTheNewerVoice) {
    sound->ShowSharedVoiceProfile(true, 1.3f);
    sound->ShowSharedVoiceProfile(true, 1.1f);
    EXPECT_FLOAT_EQ(float(numberOf(sound->sliderVolumeGain)), 1.1f);
    sound->ShowSharedVoiceProfile(false, 0);
    EXPECT_EQ(numberOf(sound->sliderVolumeGain), 2);
}

} // namespace
} // namespace Dravelin
