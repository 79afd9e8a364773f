#include "settings/Dal.h"
#include "core/Files.h"
#include "core/storage/Preferences.h"
#include "tests/support/SceneTest.h"

#include <QDirIterator>

namespace Dravelin {
namespace {

using DalTest = SceneTest;

TEST_F(DalTest, AFreshInstallHasItsDefaultsAndStoresOnlySomeOfThem) {
    EXPECT_TRUE(Dal::isFirstRun());
    EXPECT_EQ(Dal::GetTokenDB(), "");
    EXPECT_EQ(Dal::GetMicOpenIndex(), 1);
    EXPECT_EQ(Dal::GetLastMessageBoardIndex(), -1);
    EXPECT_FALSE(Dal::GetLoginData());
    EXPECT_FALSE(Preferences::Device().Has("MicOpenIndex"));

    EXPECT_EQ(Dal::GetUserName(), "GuestPlayer");
    EXPECT_FLOAT_EQ(Dal::getVolumeFx(0.25f), 0.25f);
    Restart();
    EXPECT_TRUE(Preferences::Device().Has("UserName"));
    EXPECT_FLOAT_EQ(Dal::getVolumeFx(1), 0.25f);
}

TEST_F(DalTest, TheAccountOutlivesARestartWithoutItsPasswordAndIsNotReadableOnDisk) {
    Dal::SetTokenDB("secret-token");
    Dal::SetLoginData(LoginData{.Username = "sara", .Password = "secret-password", .Token = "secret-token", .Gem = 7});
    Dal::SetLastGameInfo(LastGameinfo{"secret-room", {.id = 4}});
    Restart();

    EXPECT_EQ(Dal::GetTokenDB(), "secret-token");
    EXPECT_EQ(Dal::GetLoginData().value().Gem, 7);
    EXPECT_EQ(Dal::GetLoginData().value().Password, "");
    EXPECT_EQ(Dal::GetLastGameInfo().value().roomDetail.id, 4);
    for (QDirIterator files(dataFolder.path(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        QFile file(files.next());
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        EXPECT_FALSE(file.readAll().contains("secret")) << file.fileName().toStdString();
    }
}

TEST_F(DalTest, WhatIsStoredTogetherIsWrittenOnce) {
    Dal::SetUserName("sara");
    Frames();
    Dal::SetUserName("navid");
    Dal::SetTokenDB("token");
    Frames();
    // The backup has what stood there one writing earlier.
    ASSERT_TRUE(ReplaceFile(dataFolder.filePath("preferences.json"), "damaged"));
    Restart();
    EXPECT_EQ(Dal::GetUserName(), "sara");
}

TEST_F(DalTest, AnUpdateKeepsTheSignIn) {
    Preferences::Device().Set("TokenDB", QString("token"), Preferences::Enciphered);
    Preferences::Device().Set("UserName", QString("sara"), Preferences::Enciphered);
    EXPECT_EQ(Dal::GetTokenDB(), "token");
    EXPECT_EQ(Dal::GetUserName(), "sara");
}

TEST_F(DalTest, ASignOutLeavesEmptyValuesRatherThanTheDefaults) {
    Dal::SetLoginData(LoginData{});
    Dal::SetUserName("");
    Dal::SetLoginData(std::nullopt);
    EXPECT_EQ(Dal::GetUserName(), "");
    EXPECT_FALSE(Dal::GetLoginData());
}

TEST_F(DalTest, AStoredRecordThatDoesNotParseIsAbsent) {
    for (const char* text : {"{\"timeChaous\":", "[1]", "{\"timeChaous\":\"long\"}"}) {
        Dal::setTalkTime(text);
        EXPECT_FALSE(Dal::getTalkTime()) << text;
    }
    Dal::setTalkTime("{\"timeChaous\":5}");
    EXPECT_EQ(Dal::getTalkTime(), TalkTime{.timeChaous = 5});
}

TEST_F(DalTest, TheGuestIdentityStaysUntilANewOneIsAskedFor) {
    const QString first = Dal::GetUserIdentifire();
    EXPECT_THAT(first.toStdString(), testing::MatchesRegex("guest[0-9]{9,14}[a-y]{2}"));
    EXPECT_EQ(Dal::GetUserIdentifire(), first);
    const QString second = Dal::GetNewUserIdentifire();
    EXPECT_NE(second, first);
    EXPECT_EQ(Dal::GetUserIdentifire(), second);
}

TEST_F(DalTest, TheSmsWaitRunsDownAndGoesNegative) {
    EXPECT_EQ(Dal::GetReaminingSmsTime(180), 0);
    Dal::SetLastSmsTime(Time::UtcNow());
    EXPECT_NEAR(Dal::GetReaminingSmsTime(180), 180, 10);
    Advance(200, 10);
    EXPECT_NEAR(Dal::GetReaminingSmsTime(180), -20, 10);
}

} // namespace
} // namespace Dravelin
