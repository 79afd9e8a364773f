#pragma once

#include "chat/assistant/images/PictureHeader.h"
#include "core/Task.h"

#include <QImage>

/// Fetches the pictures that the assistant sends. Nothing of the account goes along.
namespace Dravelin::Assistant::UlmarChatImageDownload {

/// That many run at the same time; the others wait.
constexpr int Slots = 2;

/// Throws a DataFormatError whose text is for the player, or OperationCancelled. Main thread only.
Task<QImage> DownloadAsync(QString url, CancellationToken token);

} // namespace Dravelin::Assistant::UlmarChatImageDownload
