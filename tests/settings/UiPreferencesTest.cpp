#include "settings/UiPreferences.h"
#include "core/Files.h"
#include "core/storage/Preferences.h"
#include "tests/support/SceneTest.h"

#include <QDir>
#include <cmath>

namespace Dravelin {
namespace {

class UiPreferencesTest : public SceneTest {
protected:
    const QString path = dataFolder.filePath("Ui/preferences-v1.json");
    const QString backup = path + ".bak";
    const QByteArray good = R"({"version":1,"values":{"w":1080.0}})";
};

TEST_F(UiPreferencesTest, SavesOnlyChangesAndKeepsThePreviousFile) {
    FileUiPreferences store(path);
    store.Write("w", 1080);
    store.Save();
    EXPECT_EQ(ReadFile(path), good);

    store.Write("w", 1080);
    store.Write(QString(97, 'k'), 1);
    store.Write("", 1);
    store.Write("x", NAN);
    store.Save();
    EXPECT_FALSE(QFile::exists(backup));

    store.Write(QString(96, 'k'), 0.1f);
    store.Save();
    EXPECT_EQ(ReadFile(backup), good);
    EXPECT_EQ(FileUiPreferences(path).Read(QString(96, 'k'), 0), 0.1f);
}

TEST_F(UiPreferencesTest, ADamagedFileGivesWayToTheBackupAndNeverReplacesIt) {
    const QByteArray damaged[] = {
        R"({"version":2,"values":{"w":1}})",
        R"({"version":1.0,"values":{"w":1}})",
        R"({"version":1,"values":{"w":1,"x":"1"}})",
        R"({"version":1,"values":{"w":1,"x":1e39}})",
        R"({"version":1,"values":{"w":1)",
        R"({"version":1})",
        "[]",
        QByteArray(R"({"version":1,"values":{"w":1}})").leftJustified(65537),
    };
    ASSERT_TRUE(ReplaceFile(backup, good));
    for (const QByteArray& content : damaged) {
        ASSERT_TRUE(ReplaceFile(path, content));
        FileUiPreferences store(path);
        EXPECT_EQ(store.Read("w", 0), 1080) << content.left(60).toStdString();
        store.Write("w", 5);
        store.Save();
        EXPECT_EQ(ReadFile(backup), good);
    }
}

TEST_F(UiPreferencesTest, AFailedSaveIsTriedAgain) {
    ASSERT_TRUE(QDir().mkpath(path));
    FileUiPreferences store(path);
    store.Write("w", 1080);
    EXPECT_THROW(store.Save(), std::runtime_error);
    EXPECT_THAT(QFileInfo(path).dir().entryList(QDir::Files | QDir::Hidden), testing::IsEmpty());
    ASSERT_TRUE(QDir().rmdir(path));
    store.Save();
    EXPECT_EQ(ReadFile(path), good);
}

TEST_F(UiPreferencesTest, AFullStoreRefusesOnlyNewKeys) {
    FileUiPreferences store(path);
    for (int i = 0; i < 256; ++i)
        store.Write(QString::number(i), 1);
    EXPECT_THROW(store.Write("one more", 1), std::length_error);
    store.Write("0", 2);
    store.Save();
    EXPECT_EQ(FileUiPreferences(path).Read("0", 0), 2);
}

TEST_F(UiPreferencesTest, OlderValuesAreTakenOverOnFirstReading) {
    Preferences::Device().Set("w", 1080.f, Preferences::Enciphered);
    AiAgentPreferences preferences;
    EXPECT_EQ(preferences.Read("w", 0), 1080);
    EXPECT_TRUE(std::isnan(preferences.Read("absent", NAN)));
    preferences.Save();
    EXPECT_EQ(ReadFile(path), good);
}

} // namespace
} // namespace Dravelin
