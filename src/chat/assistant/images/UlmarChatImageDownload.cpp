#include "chat/assistant/images/UlmarChatImageDownload.h"

#include "api/Download.h"
#include "assets/content/Asset.h"
#include "assistant/AssistantSettings.h"
#include "core/AsyncGate.h"
#include "core/Setting.h"
#include "protocol/assistant/WireMessage.h"

#include <QScopeGuard>

namespace Dravelin::Assistant::UlmarChatImageDownload {

namespace {

AsyncGate downloads(Slots);

/// Whether the assistant's own settings say how that host is trusted.
bool IsOnOwnHost(const QString& url) {
    const QString host = QUrl(url).host();
    return std::ranges::any_of(Setting<AssistantSettings>().addresses,
                               [&](const QString& address) { return QUrl(address).host() == host; });
}

QImage Decode(const QByteArray& bytes) {
    const std::optional<QSize> size = TryReadDimensions(bytes);
    if (!size)
        throw DataFormatError("فقط تصویر PNG یا JPEG با ابعاد مجاز قابل نمایش است.");
    QImage picture;
    try {
        picture = DecodeSprite(bytes, MaxDimension);
    } catch (const std::exception&) {
    }
    if (picture.size() != *size)
        throw DataFormatError("داده تصویر معتبر نیست.");
    return picture;
}

} // namespace

Task<QImage> DownloadAsync(QString url, CancellationToken token) {
    if (!IsImageUrl(url))
        throw DataFormatError("نشانی تصویر معتبر نیست.");
    if (!co_await downloads.Enter(token))
        throw OperationCancelled();
    const auto leave = qScopeGuard([] { downloads.Leave(); });

    HttpRequest request = DownloadRequest(url);
    if (!request.certificateHandler && IsOnOwnHost(url))
        request.certificateHandler = Setting<AssistantSettings>().CertificateHandler();
    request.headers = {{"Cache-Control", "no-cache, no-store, max-age=0"},
                       {"Pragma", "no-cache"},
                       {"Accept", "image/png, image/jpeg"}};
    request.timeout = std::chrono::seconds(20);
    request.maxBodyBytes = MaxEncodedBytes;
    request.redirectLimit = 0;
    const HttpResponse response = co_await SendHttp(request, token);

    ThrowIfCancelled(token);
    if (response.outcome == HttpOutcome::TooLarge)
        throw DataFormatError("حجم تصویر بیش از ۸ مگابایت است.");
    if (!response.IsSuccess() || response.status != 200)
        throw DataFormatError("دریافت تصویر ناموفق بود؛ نشانی مستقیم تصویر لازم است.");
    co_return co_await RunInBackground([body = response.body] { return Decode(body); });
}

} // namespace Dravelin::Assistant::UlmarChatImageDownload
