#include "chat/assistant/images/UlmarChatImageActions.h"
#include "core/Files.h"
#include "engine/platform/LinuxPictures.h"
#include "tests/support/SceneTest.h"
#include "tests/support/assets/SampleArt.h"

#include <QDateTime>
#include <QDir>
#include <QStandardPaths>

#include <csignal>
#include <sys/resource.h>

namespace Dravelin::Assistant {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;
namespace Actions = UlmarChatImageActions;

constexpr auto Saved = "+تصویر ذخیره شد.";
constexpr auto Failed = "-انجام عملیات تصویر ممکن نشد. دوباره امتحان کنید.";

class PictureActions : public SceneTest {
public:
    Actions::Completed Tell() {
        return [this](bool success, const QString& message) { told += (success ? '+' : '-') + message; };
    }
    QStringList Told() {
        Frames();
        return std::exchange(told, {});
    }

    const QByteArray png = FlatPng(Qt::red);
    QStringList told;
};

TEST_F(PictureActions, OneRunsAtATime) {
    Actions::Save("GIF", "a", Tell());
    EXPECT_THAT(told, ElementsAre("-دادهٔ تصویر برای این کار معتبر نیست."));
    told.clear();
    Actions::Save(png, "../شما/photo.1.JPG", Tell());
    Actions::Share(png, "b", Tell());
    EXPECT_THAT(told, ElementsAre("-لطفاً ابتدا عملیات قبلی تصویر را تمام کنید."));
    told.clear();
    ASSERT_EQ(phone->pictures.size(), 1);
    EXPECT_EQ(phone->pictures[0].fileName, "photo1.png");
    phone->pictures[0].finished(PictureOutcome::Saved);
    EXPECT_THAT(Told(), ElementsAre(Saved));

    for (
        const auto& [outcome, text] :
        {std::pair(
             PictureOutcome::ShareOpened,
             "+پنجرهٔ اشتراک‌گذاری باز شد؛ برنامهٔ مقصد را انتخاب کنید."),
         {PictureOutcome::Cancelled, "-عملیات لغو شد."},
         {PictureOutcome(-9), Failed}}) {
        phone->pictureOutcome = outcome;
        Actions::Share(png, "b", Tell());
        EXPECT_THAT(Told(), ElementsAre(text));
    }
}

TEST_F(PictureActions, OnlySomeAndroidVersionsAskForPermission) {
    phone->pictureOutcome = PictureOutcome::Saved;
    for (const int level : {22, 23, 28, 29}) {
        phone->sdkLevel = level;
        phone->storageGranted = false;
        phone->storageRequests = 0;
        Actions::Save(png, "a", Tell());
        EXPECT_THAT(Told(), ElementsAre(Saved));
        EXPECT_EQ(phone->storageRequests, level == 23 || level == 28) << level;
    }
    phone->sdkLevel = 23;
    phone->storageGranted = false;
    phone->storageAnswer = PermissionAnswer::Denied;
    Actions::Save(png, "a", Tell());
    EXPECT_THAT(Told(), ElementsAre("-اجازهٔ ذخیرهٔ تصویر داده نشد؛ دسترسی را از تنظیمات دستگاه فعال کنید."));
    EXPECT_EQ(phone->pictures.size(), 4);
}

TEST(PictureName, LeadsToNoOtherFolder) {
    for (const auto& [suggested, name] : {std::pair<QString, QString>{"photo.JPG", "photo.png"},
                                          {"a.png.jpeg", "apng.png"},
                                          {"../../.bashrc", "bashrc.png"},
                                          {"/etc/passwd", "etcpasswd.png"},
                                          {"عکس.png", "UlmarChat-image.png"},
                                          {"", "UlmarChat-image.png"},
                                          {QString(100, 'a'), QString(64, 'a') + ".png"}})
        EXPECT_EQ(Actions::NormalizeFileName(suggested), name);
}

/// With a home folder of its own.
class DesktopPictures : public PictureActions {
public:
    DesktopPictures() {
        qputenv("HOME", dataFolder.path().toUtf8());
        qputenv("XDG_CONFIG_HOME", dataFolder.path().toUtf8());
    }
    ~DesktopPictures() override {
        qputenv("HOME", m_home);
        m_config.isEmpty() ? qunsetenv("XDG_CONFIG_HOME") : qputenv("XDG_CONFIG_HOME", m_config);
    }
    PictureOutcome Outcome(void (LinuxPictures::*give)(const QByteArray&, const QString&, IPictures::Finished)) {
        Completion<PictureOutcome> outcome;
        (pictures.*give)(png, "a.png", [outcome](PictureOutcome told) { outcome.TrySet(told); });
        EXPECT_TRUE(WaitFor([&] { return outcome.IsDone(); }));
        return outcome.Result();
    }
    QStringList Files(const QString& folder) const {
        return QDir(dataFolder.filePath(folder)).entryList(QDir::Files | QDir::Hidden);
    }

    LinuxPictures pictures;

private:
    const QByteArray m_home = qgetenv("HOME");
    const QByteArray m_config = qgetenv("XDG_CONFIG_HOME");
};

TEST_F(DesktopPictures, ASavedPictureReplacesNoneAndAFullDiskLeavesNoHalfOne) {
    const QString folder =
        QDir(dataFolder.path()).relativeFilePath(QStandardPaths::writableLocation(QStandardPaths::PicturesLocation));
    EXPECT_EQ(Outcome(&LinuxPictures::Save), PictureOutcome::Saved);
    EXPECT_EQ(Outcome(&LinuxPictures::Save), PictureOutcome::Saved);
    EXPECT_THAT(Files(folder), UnorderedElementsAre("a.png", "a (2).png"));
    EXPECT_EQ(ReadFile(dataFolder.filePath(folder + "/a (2).png")), png);

    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit tiny{20, usual.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tiny);
    const PictureOutcome outcome = Outcome(&LinuxPictures::Save);
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_EQ(outcome, PictureOutcome::Failed);
    EXPECT_EQ(Files(folder).size(), 2);
}

TEST_F(DesktopPictures, TheDesktopGetsACopyThatGoesAfterADay) {
    const QByteArray path = qgetenv("PATH");
    const QString launcher = dataFolder.filePath("xdg-open");
    qputenv("PATH", dataFolder.path().toUtf8());
    EXPECT_EQ(Outcome(&LinuxPictures::Share), PictureOutcome::Unsupported);
    for (const auto& [script, outcome] : {std::pair("#!/bin/sh\nread -r first < \"$1\"", PictureOutcome::ShareOpened),
                                          {"#!/bin/sh\nexit 3", PictureOutcome::Unsupported}}) {
        ASSERT_TRUE(ReplaceFile(launcher, script));
        QFile(launcher).setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        EXPECT_EQ(Outcome(&LinuxPictures::Share), outcome);
    }
    qputenv("PATH", path);
    EXPECT_EQ(ReadFile(dataFolder.filePath("Shared/a.png")), png);

    QFile old(dataFolder.filePath("Shared/a.png"));
    ASSERT_TRUE(old.open(QIODevice::ReadWrite));
    ASSERT_TRUE(old.setFileTime(QDateTime::currentDateTime().addDays(-2), QFileDevice::FileModificationTime));
    old.close();
    pictures.RemoveOldShares();
    EXPECT_TRUE(WaitFor([&] { return Files("Shared").size() == 2; }));
}

} // namespace
} // namespace Dravelin::Assistant
