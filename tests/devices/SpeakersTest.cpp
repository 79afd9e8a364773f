#include "engine/sound/Speakers.h"
#include "engine/sound/Mixer.h"
#include "tests/support/sound/SoundServer.h"

#include <QDeadlineTimer>
#include <QThread>

namespace Dravelin {
namespace {

class SpeakersTest : public testing::Test {
public:
    SpeakersTest() {
        qputenv("PULSE_SERVER", server.Address().toUtf8());
        speakers.Open(mixer);
    }

    /// How much of a sound that begins now is heard. All else is silence.
    size_t Heard(const Samples& sound) {
        speakers.Wake();
        mixer.Start(sound, 0, false, 1);
        size_t heard = 0;
        for (const QDeadlineTimer end(1500); !end.hasExpired(); QThread::msleep(10))
            heard += size_t(std::ranges::count_if(server.Hear(), [](float sample) { return sample > 0; }));
        return heard;
    }
    /// On a busy machine parts get lost each time.
    bool IsHeardWhole() {
        const auto sound = std::make_shared<std::vector<float>>(Mixer::SampleRate / 10, 0.5f);
        for (int attempt = 0; attempt < 40; ++attempt)
            if (Heard(sound) == sound->size())
                return true;
        return false;
    }
    bool BecomesAudible(bool audible) {
        for (const QDeadlineTimer end(std::chrono::minutes(1)); speakers.IsAudible() != audible; QThread::msleep(10))
            if (end.hasExpired())
                return false;
        return true;
    }

    SoundServer server;
    Mixer mixer;
    Speakers speakers;
};

/// Each sound but the first begins in a silence that was long enough for the output to rest.
TEST_F(SpeakersTest, NothingIsLostOfASoundAfterASilence) {
    EXPECT_TRUE(IsHeardWhole());
    EXPECT_TRUE(IsHeardWhole());
}

TEST_F(SpeakersTest, GoOnWithADeviceThatIsPluggedIn) {
    EXPECT_TRUE(IsHeardWhole());
    server.Control({"unload-module", "module-null-sink"});
    ASSERT_TRUE(BecomesAudible(false));
    server.Control({"load-module", "module-null-sink", "norewinds=1"});
    EXPECT_TRUE(BecomesAudible(true));
}

} // namespace
} // namespace Dravelin
