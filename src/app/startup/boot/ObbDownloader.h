#pragma once

#include "core/Record.h"
#include "engine/scene/Component.h"

namespace Dravelin {

/// The expansion file of a deployment that has one. Without an address the client starts with the boot scene.
struct ExpansionSettings {
    QString obbUrl;
    QString obbFileName = "expansion.obb";

    RECORD(obbUrl, obbFileName)
};

/// Fetches the expansion file into the data folder unless it is there, and then loads the start scene in any case.
class ObbDownloader : public Component {
    Q_OBJECT
    ELEMENT(progressBar)
    ELEMENT(progressText)
    ELEMENT(progressUI)

public:
    static QString GetObbPath();

protected:
    void OnStarted() override;

private:
    Routine DownloadObb(QString filePath);
    void ShowProgress(qint64 received, qint64 total);
    void Proceed();
};

} // namespace Dravelin
