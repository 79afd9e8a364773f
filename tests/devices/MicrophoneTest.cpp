#include "engine/sound/Microphone.h"
#include "tests/support/sound/SoundServer.h"

#include <QDeadlineTimer>
#include <QThread>

namespace Dravelin {
namespace {

TEST(MicrophoneTest, WaitsForADeviceThatStartsSlowly) {
    SoundServer server;
    qputenv("PULSE_SERVER", server.Address().toUtf8());
    // Its first sound comes after two seconds.
    server.Control({"load-module", "module-null-sink", "sink_name=headset"});
    server.Control({"load-module", "module-remap-source", "source_name=slow", "master=headset.monitor"});
    server.SetMicrophone("slow");
    Microphone microphone;
    const auto recording = microphone.Open({}, std::make_shared<SharedPcmRing>(48'000));
    for (const QDeadlineTimer end(10'000);
         recording->CurrentState() == Microphone::State::Opening && !end.hasExpired();)
        QThread::msleep(10);
    EXPECT_EQ(recording->CurrentState(), Microphone::State::Running);
}

} // namespace
} // namespace Dravelin
