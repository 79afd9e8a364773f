#include "engine/platform/LinuxPictures.h"

#include "core/Files.h"
#include "core/Task.h"

#include <QDateTime>
#include <QDesktopServices>
#include <QDir>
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
        if (!QFileInfo::exists(path) && file.rename(path)) {
            file.setAutoRemove(false);
            return path;
        }
    }
    return {};
}

} // namespace

void LinuxPictures::Save(const QByteArray& png, const QString& fileName, Finished finished) {
    RunInBackground([=, folder = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation)] {
        finished(WriteNewFile(folder, fileName, png).isEmpty() ? PictureOutcome::Failed : PictureOutcome::Saved);
    });
}

void LinuxPictures::Share(const QByteArray& png, const QString& fileName, Finished finished) {
    RunInBackground([=, folder = ShareFolder()] {
        const QString copy = WriteNewFile(folder, fileName, png);
        if (copy.isEmpty())
            return finished(PictureOutcome::Failed);
        MainThread::Post([=] {
            const bool isTaken = QDesktopServices::openUrl(QUrl::fromLocalFile(copy));
            finished(isTaken ? PictureOutcome::ShareOpened : PictureOutcome::Unsupported);
        });
    });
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
