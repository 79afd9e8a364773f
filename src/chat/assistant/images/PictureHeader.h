#pragma once

#include <QByteArray>
#include <QSize>

#include <optional>

namespace Dravelin::Assistant::UlmarChatImageDownload {

constexpr qsizetype MaxEncodedBytes = 8 * 1024 * 1024;
constexpr int MaxDimension = 4096;
constexpr int MaxPixels = 4'194'304;

/// The size that a PNG's or JPEG's header tells; none unless such a picture may be decoded.
std::optional<QSize> TryReadDimensions(const QByteArray& bytes);

} // namespace Dravelin::Assistant::UlmarChatImageDownload
