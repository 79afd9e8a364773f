#include "kept/talk/ReportPlayer.h"

#include "core/Files.h"

#include <QDir>

namespace Dravelin {

QML_COMPONENT(ReportPlayer)

void ReportPlayer::LoadFiles() {
    for (const QFileInfo& file : QDir(DataFolder()).entryInfoList({"*.drv"}, QDir::Files))
        Log::Info("Voice", file.filePath());
}

} // namespace Dravelin
