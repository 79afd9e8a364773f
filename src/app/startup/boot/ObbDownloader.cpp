#include "app/startup/boot/ObbDownloader.h"

#include "api/Download.h"
#include "core/Setting.h"
#include "core/storage/FileReplacement.h"
#include "engine/scene/Stage.h"

#include <QDir>

namespace Dravelin {

QML_COMPONENT(ObbDownloader)

namespace {

constexpr qint64 LargestFileBytes = qint64(4) << 30;
constexpr double ResultSeconds = 2;

/// Gives the reason of a failure, and nothing for a success. Only a whole file gets its name.
Task<std::optional<QString>> Fetch(QString filePath, CancellationToken token, HttpProgress progress) {
    HttpRequest request = DownloadRequest(Setting<ExpansionSettings>().obbUrl);
    request.timeout = {};
    request.stallTimeout = std::chrono::seconds(30);
    request.maxBodyBytes = LargestFileBytes;
    const auto file = std::make_shared<FileReplacement>(filePath);
    request.bodySink = [file](QByteArrayView bytes) { return file->Append(bytes); };
    const HttpResponse response = co_await SendHttp(request, token, progress);
    if (!response.IsSuccess())
        co_return response.error;
    if (!co_await RunInBackground([file] { return file->Commit(); }))
        co_return "The file could not be written.";
    co_return std::nullopt;
}

} // namespace

QString ObbDownloader::GetObbPath() {
    return DataFolder();
}

void ObbDownloader::OnStarted() {
    Log::Info("Startup", "OBB Path: " + GetObbPath());
    const QString filePath = QDir(GetObbPath()).filePath(Setting<ExpansionSettings>().obbFileName);
    if (QFile::exists(filePath)) {
        Log::Info("Startup", "OBB already exists.");
        Proceed();
        return;
    }
    show(progressUI);
    StartRoutine(DownloadObb(filePath));
}

Routine ObbDownloader::DownloadObb(QString filePath) {
    Log::Info("Startup", "Downloading OBB...");
    ShowProgress(0, 0);
    const CancellationSource cancellation;
    const auto cancelWhenStopped = qScopeGuard([&] { cancellation.Cancel(); });
    const auto download =
        Share(Fetch(filePath, cancellation.Token(), [self = QPointer(this)](qint64 received, qint64 total) {
            if (self)
                self->ShowProgress(received, total);
        }));
    co_await Until([&] { return download.IsDone(); });

    if (const std::optional<QString> failure = download.Result()) {
        Log::Error("Startup", "Failed to download OBB: " + *failure);
        setText(progressText, "Download Failed!");
    } else {
        Log::Info("Startup", "OBB downloaded successfully: " + filePath);
        setNumber(progressBar, 1);
        setText(progressText, "Download Complete!");
    }
    co_await Seconds(ResultSeconds);
    Proceed();
}

void ObbDownloader::ShowProgress(qint64 received, qint64 total) {
    const double share = total > 0 ? double(received) / double(total) : 0;
    setNumber(progressBar, share);
    setText(progressText, QString::number(share * 100, 'f', 1) + '%');
}

void ObbDownloader::Proceed() {
    hide(progressUI);
    Stage::Current().LoadScene("StartScene");
}

} // namespace Dravelin
