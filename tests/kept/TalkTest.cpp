#include "core/Files.h"
#include "kept/talk/ReportPlayer.h"
#include "tests/support/SceneTest.h"

#include <QDir>

namespace Dravelin {
namespace {

TEST_F(SceneTest, TheMicrophoneTestPlaysWholeBlocksAcrossTheEndOfTheRing) {
    stage->ShowScene(stage->Template("Kept/talk/MicrophoneTest"));
    Frames(2);
    Click("Open the microphone");
    ScriptedVoiceDevices& devices = *phone->voice;
    EXPECT_TRUE(devices.pluginRecords);

    std::vector<float> spoken(48'960);
    for (size_t index = 0; index < spoken.size(); ++index)
        spoken[index] = float(index % 1000) / 2000;
    devices.SpeakIntoRing(std::span(spoken).first(960));
    Frames();
    EXPECT_TRUE(devices.TakePlayed().empty());
    for (size_t at = 960; at < spoken.size(); at += 24'000) {
        devices.SpeakIntoRing(std::span(spoken).subspan(at, 24'000));
        Frames();
    }
    EXPECT_EQ(devices.TakePlayed(), std::vector(spoken.begin(), spoken.end() - 960));
    Picture("microphone-test");

    Click("Close the microphone");
    EXPECT_FALSE(devices.pluginRecords);
    EXPECT_EQ(devices.outputs, 0);
}

TEST_F(SceneTest, TheSavedRecordsOfTheVoiceAreFound) {
    Load("import Dravelin.Kept\nItem { ReportPlayer {} }");
    const QString record = QDir(DataFolder()).filePath("evening.drv");
    ASSERT_TRUE(ReplaceFile(record, "voices"));
    Find<ReportPlayer>()->LoadFiles();
    EXPECT_THAT(LogLines(), testing::Contains("[Voice] " + record));
}

} // namespace
} // namespace Dravelin
