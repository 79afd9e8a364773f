#pragma once

#include "assets/catalog/AssetDocument.h"

#include <QStringList>

namespace Dravelin {

/// In lower-case hexadecimal digits.
QString Sha256Of(const QByteArray& content);
bool IsSha256(const QString& text);

/// One file on the asset host. It is fetched and cached under its hash, so no name from outside ever becomes a path.
struct AssetFile {
    static constexpr qint64 MaxBytes = 128 * 1024 * 1024;

    QString address;
    qint64 size = 0;
    QString sha256;
    QStringList labels;
    RECORD(address, size, sha256, labels)
};

/// The list of all files of one published version.
struct AssetCatalog {
    /// Beside the catalogue on the host, the folder of its files.
    static constexpr auto FilesFolder = "files/";

    int format = 0;
    QString version;
    QList<AssetFile> files;
    RECORD(format, version, files)

    /// Throws AssetDeliveryException.
    static AssetCatalog Parse(const QByteArray& json);
    /// "x.hash" for "x.json".
    static QString HashPathOf(const QString& catalogPath);
};

} // namespace Dravelin
