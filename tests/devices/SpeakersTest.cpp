#include "engine/sound/Speakers.h"
#include "engine/sound/Mixer.h"
#include "tests/support/sound/SoundServer.h"

#include <semaphore>

namespace Dravelin {
namespace {

/// Holds up the output's thread once, for longer than it lets pass between two looks at its device.
class Hiccup : public ILiveSound {
public:
    void Render(std::span<float>) noexcept override {
        if (m_isOver)
            return;
        m_isOver = true;
        began.release();
        QThread::msleep(700);
    }

    std::binary_semaphore began{0};

private:
    bool m_isOver = false;
};

/// The sink runs events while it is destroyed, and nothing may open the next one then.
TEST(SpeakersTest, CloseAfterAHiccup) {
    const SoundServer server;
    qputenv("PULSE_SERVER", server.Address().toUtf8());
    Mixer mixer;
    Hiccup hiccup;
    ASSERT_TRUE(mixer.Add(hiccup));
    Speakers speakers;
    speakers.Open(mixer);
    ASSERT_TRUE(hiccup.began.try_acquire_for(std::chrono::minutes(1)));
    speakers.Close();
    EXPECT_FALSE(speakers.IsAudible());
}

} // namespace
} // namespace Dravelin
