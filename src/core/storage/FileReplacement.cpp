#include "core/storage/FileReplacement.h"

#include <QDir>

#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

namespace Dravelin {

namespace {

/// A second name for the old content, so that the file itself is never missing.
void KeepAs(const QString& path, const QString& backupPath) {
    if (!QFile::exists(path))
        return;
    QFile::remove(backupPath);
    if (::link(QFile::encodeName(path), QFile::encodeName(backupPath)) != 0)
        QFile::copy(path, backupPath);
}

/// Without this, a power cut may bring the old file back. Some file systems cannot do it.
bool FlushFolderOf(const QString& path) {
    const int folder = ::open(QFile::encodeName(QFileInfo(path).path()), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        return false;
    const bool isFlushed = ::fsync(folder) == 0 || errno == EINVAL;
    ::close(folder);
    return isFlushed;
}

} // namespace

FileReplacement::FileReplacement(const QString& path)
    : m_path(QFileInfo(path).absoluteFilePath()), m_beside(m_path + UnfinishedMark + "XXXXXX"),
      m_isWhole(QDir().mkpath(QFileInfo(m_path).path()) && m_beside.open()) {}

bool FileReplacement::Append(QByteArrayView bytes) {
    m_isWhole = m_isWhole && m_beside.write(bytes.data(), bytes.size()) == bytes.size();
    return m_isWhole;
}

bool FileReplacement::Commit(const ReplaceOptions& options) {
    if (!m_isWhole || !m_beside.flush() || (options.isFlushed && ::fsync(m_beside.handle()) != 0))
        return false;
    if (!options.ownerOnly)
        m_beside.setPermissions(m_beside.permissions() | QFile::ReadGroup | QFile::ReadOther);
    if (!options.backupPath.isEmpty())
        KeepAs(m_path, options.backupPath);
    return std::rename(QFile::encodeName(m_beside.fileName()), QFile::encodeName(m_path)) == 0 &&
           (!options.isFlushed || FlushFolderOf(m_path));
}

} // namespace Dravelin
