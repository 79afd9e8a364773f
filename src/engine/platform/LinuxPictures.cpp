#include "engine/platform/LinuxPictures.h"

#include "core/Files.h"
#include "core/Task.h"
#include "core/Time.h"

#include <QDateTime>
#include <QDir>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryFile>

namespace Dravelin {

namespace {

QString ShareFolder() {
    return DataFolder() + "/Shared";
}

/// Gives the file's path; a number is added to a name that is taken. Empty on failure, which leaves nothing behind.
QString WriteNewFile(const QString& folder, const QString& fileName, const QByteArray& content) {
    QTemporaryFile file(folder + "/.dravelin-XXXXXX");
    if (!QDir().mkpath(folder) || !file.open() || file.write(content) != content.size() || !file.flush())
        return {};
    const QFileInfo name(fileName);
    for (int number = 1; number < 10'000; ++number) {
        const QString path =
            number == 1
                ? folder + '/' + fileName
                : QString("%1/%2 (%3).%4").arg(folder, name.completeBaseName(), QString::number(number), name.suffix());
        if (QFileInfo::exists(path))
            continue;
        if (!file.rename(path))
            break;
        file.setAutoRemove(false);
        return path;
    }
    return {};
}

/// Whether an application has taken the file. Some desktops' launcher runs as long as the application, and must not be
/// ended before.
Completion<bool> OpenOnDesktop(const QString& path) {
    Completion<bool> isTaken;
    auto* launcher = new QProcess;
    QObject::connect(launcher, &QProcess::finished, launcher, [=](int exitCode) {
        isTaken.TrySet(exitCode == 0);
        launcher->deleteLater();
    });
    QObject::connect(launcher, &QProcess::errorOccurred, launcher, [=](QProcess::ProcessError error) {
        isTaken.TrySet(false);
        if (error == QProcess::FailedToStart)
            launcher->deleteLater();
    });
    launcher->setStandardOutputFile(QProcess::nullDevice());
    launcher->setStandardErrorFile(QProcess::nullDevice());
    launcher->start("xdg-open", {path});
    return isTaken;
}

Task<> ShareAsync(QString folder, QString fileName, QByteArray png, IPictures::Finished finished) {
    const QString copy = co_await RunInBackground([=] { return WriteNewFile(folder, fileName, png); });
    if (copy.isEmpty())
        co_return finished(PictureOutcome::Failed);
    const Completion<bool> isTaken = OpenOnDesktop(copy);
    Timer patience;
    patience.Start(LinuxPictures::SecondsToOpen, [isTaken] { isTaken.TrySet(true); });
    finished(co_await isTaken ? PictureOutcome::ShareOpened : PictureOutcome::Unsupported);
}

} // namespace

void LinuxPictures::Save(const QByteArray& png, const QString& fileName, Finished finished) {
    RunInBackground([=, folder = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation)] {
        finished(WriteNewFile(folder, fileName, png).isEmpty() ? PictureOutcome::Failed : PictureOutcome::Saved);
    });
}

void LinuxPictures::Share(const QByteArray& png, const QString& fileName, Finished finished) {
    Forget(ShareAsync(ShareFolder(), fileName, png, std::move(finished)));
}

void LinuxPictures::RemoveOldShares() {
    RunInBackground([folder = ShareFolder()] {
        const QDateTime oldest = QDateTime::currentDateTime().addDays(-KeptDays);
        for (const QFileInfo& copy : QDir(folder).entryInfoList(QDir::Files | QDir::Hidden))
            if (copy.lastModified() < oldest)
                QFile::remove(copy.filePath());
    });
}

} // namespace Dravelin
