#include "api/Download.h"

#include "api/ApiOptions.h"
#include "core/Setting.h"
#include "transport/http/PinnedCertificateHandler.h"

#include <QUrl>

namespace Dravelin {

namespace {

QUrl OriginOf(const QUrl& address) {
    return address.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
}

} // namespace

HttpRequest DownloadRequest(const QString& address) {
    const QUrl url(address);
    HttpRequest request{.url = url.toString(QUrl::FullyEncoded)};
    for (const ApiEndpoint& endpoint : Setting<ApiOptions>().endpoints)
        for (const ApiHost& host : endpoint.hosts)
            if (host.certificateMode == CertificateMode::Pinned && OriginOf(host.BaseUrl()) == OriginOf(url))
                request.certificateHandler = std::make_shared<PinnedCertificateHandler>(AddressForLog(host.BaseUrl()),
                                                                                        host.pinnedPublicKeyHashes);
    return request;
}

} // namespace Dravelin
