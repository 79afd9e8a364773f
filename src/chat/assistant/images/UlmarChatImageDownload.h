#pragma once

#include "core/Task.h"

#include <QImage>

/// Fetches the pictures that the assistant sends. Nothing of the account goes along.
namespace Dravelin::Assistant::UlmarChatImageDownload {

constexpr qsizetype MaxEncodedBytes = 8 * 1024 * 1024;
constexpr int MaxDimension = 4096;
constexpr int MaxPixels = 4'194'304;
/// That many run at the same time; the others wait.
constexpr int Slots = 2;

/// Throws a DataFormatError whose text is for the player, or OperationCancelled. Main thread only.
Task<QImage> DownloadAsync(QString url, CancellationToken token);

/// The size that a PNG's or JPEG's header tells; none unless such a picture may be decoded.
std::optional<QSize> TryReadDimensions(const QByteArray& bytes);

} // namespace Dravelin::Assistant::UlmarChatImageDownload
