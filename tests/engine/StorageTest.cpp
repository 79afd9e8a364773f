#include "core/Files.h"
#include "core/storage/Preferences.h"
#include "tests/support/SceneTest.h"

#include <csignal>
#include <sys/resource.h>

namespace Dravelin {
namespace {

class Stored : public SceneTest {
protected:
    static void Save(const QString& token) {
        Preferences::Device().Set("token", token, Preferences::Enciphered);
        ASSERT_TRUE(Preferences::Device().Save());
    }

    std::optional<QString> TokenAfterRestart() {
        Restart();
        return Preferences::Device().Get<QString>("token");
    }

    const QString file = dataFolder.filePath("preferences.json");
};

TEST_F(Stored, SecretsOutliveARestartAndAreNeverInTheClear) {
    Preferences::Device().Set("runs", 3, Preferences::Plain);
    Save("very-secret");
    EXPECT_EQ(TokenAfterRestart(), "very-secret");
    EXPECT_EQ(Preferences::Device().Get<int>("runs"), 3);
    EXPECT_EQ(Preferences::Device().Get<int>("token"), std::nullopt);

    const QByteArray content = ReadFile(file).value();
    EXPECT_FALSE(content.contains("very-secret"));
    EXPECT_FALSE(QFile::permissions(dataFolder.filePath("preferences.key")) & (QFile::ReadGroup | QFile::ReadOther));
}

TEST_F(Stored, WhatAnEarlierVersionHasStoredIsRead) {
    ASSERT_TRUE(ReplaceFile(dataFolder.filePath("preferences.key"), QByteArray(32, 'k')));
    ASSERT_TRUE(ReplaceFile(
        file, R"({"plain":{},"enciphered":{"token":"bm5ubm5ubm5ubm5uuk2CwmiZ9rwvVm4woSUwQwed9N/jOgnDum8csso="}})"));
    EXPECT_EQ(TokenAfterRestart(), "very-secret");
}

TEST_F(Stored, OnlyWhatHasChangedIsEncipheredAgain) {
    const auto sealed = [&] { return ParseJson(ReadFile(file).value())["enciphered"]["token"]; };
    Save("same");
    const Json before = sealed();
    Preferences::Device().Set("other", 1, Preferences::Enciphered);
    Save("same");
    EXPECT_EQ(sealed(), before);
    Save("changed");
    EXPECT_NE(sealed(), before);
    EXPECT_EQ(TokenAfterRestart(), "changed");
}

TEST_F(Stored, ADamagedFileFallsBackToTheLastGoodValuesAgainAndAgain) {
    Save("good");
    Save("newer");
    for (const char* damage : {"{\"plain\":{},\"enciphered\":{\"token\":\"AAAA\"}}", "{\"pla", "{}"}) {
        ASSERT_TRUE(ReplaceFile(file, damage));
        EXPECT_EQ(TokenAfterRestart(), "good");
        Save("newer");
    }
}

TEST_F(Stored, WhatCannotBeDecipheredIsKeptAndNotTakenForNone) {
    Preferences::Device().Set("gone", 1, Preferences::Plain);
    Save("good");
    Preferences::Device().Delete("gone");
    Save("newer");
    const QString keyFile = dataFolder.filePath("preferences.key");
    const QByteArray key = ReadFile(keyFile).value();
    ASSERT_TRUE(ReplaceFile(keyFile, QByteArray(key.size(), 'x')));
    for (int run = 0; run < 3; ++run) {
        EXPECT_EQ(TokenAfterRestart(), std::nullopt);
        EXPECT_TRUE(Preferences::Device().Has("token"));
        EXPECT_FALSE(Preferences::Device().Has("gone"));
        Preferences::Device().Set("runs", run, Preferences::Plain);
        ASSERT_TRUE(Preferences::Device().Save());
    }
    ASSERT_TRUE(ReplaceFile(keyFile, key));
    EXPECT_EQ(TokenAfterRestart(), "newer");
}

TEST_F(Stored, AFullDiskLeavesTheOldFileAndAKillItsLeftoversOnly) {
    const auto loseOnFullDisk = [] {
        rlimit usual;
        getrlimit(RLIMIT_FSIZE, &usual);
        const rlimit tiny{20, usual.rlim_max};
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &tiny);
        Preferences::Device().Set("token", QString("lost"), Preferences::Enciphered);
        const bool saved = Preferences::Device().Save();
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_FALSE(saved);
    };
    // With the key that could not be stored, either.
    loseOnFullDisk();
    Save("good");
    loseOnFullDisk();

    ASSERT_TRUE(ReplaceFile(file + ".unfinished-abcdef", "{\"pla"));
    EXPECT_EQ(TokenAfterRestart(), "good");
    EXPECT_THAT(QDir(dataFolder.path()).entryList(QDir::Files),
                testing::ElementsAre("preferences.json", "preferences.key"));
}

TEST_F(Stored, AFolderHasOneClientAtATimeAndOnlyANewOneIsClosedToOtherUsers) {
    const QString made = dataFolder.filePath("deep/made");
    QFile::setPermissions(dataFolder.path(), QFile::Permissions(0x7755));
    for (const QString& folder : {dataFolder.path(), made}) {
        EXPECT_TRUE(ClaimFolder(folder));
        EXPECT_FALSE(ClaimFolder(folder));
    }
    EXPECT_EQ(QFile::permissions(dataFolder.path()), QFile::Permissions(0x7755)) << "it could be /tmp";
    EXPECT_FALSE(QFile::permissions(made) & (QFile::ReadGroup | QFile::ReadOther));
}

TEST_F(Stored, OnlyKnownSchemesAreOpenedOutside) {
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "/bin/sh", "https://example.org/a"})
        Platform::Current().outside->Open(QUrl(address));
    EXPECT_THAT(phone->opened, testing::ElementsAre(QUrl("https://example.org/a")));
}

} // namespace
} // namespace Dravelin
