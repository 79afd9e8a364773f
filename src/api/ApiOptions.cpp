#include "api/ApiOptions.h"

#include "core/Log.h"
#include "core/Loopback.h"

#include <QUrl>

namespace Dravelin {

namespace {

bool Refuse(QString& reason, const QString& text) {
    reason = text;
    return false;
}

} // namespace

QString EndpointName(EndpointId id) {
    switch (id) {
    case EndpointId::Main: return "Main";
    case EndpointId::Clan: return "Clan";
    case EndpointId::Social: return "Social";
    }
    return QString::number(int(id));
}

QString ApiHost::Normalize(const QString& url) {
    const QString trimmed = url.trimmed();
    return trimmed.isEmpty() || trimmed.endsWith('/') ? trimmed : trimmed + '/';
}

bool ApiHost::IsInTheClear() const {
    const QUrl address(BaseUrl());
    // One without a scheme would be taken for plain HTTP.
    return !BaseUrl().isEmpty() && address.scheme() != "https" && !IsLoopback(address.host());
}

bool ApiHost::IsValid(EndpointId owner, QString& reason) const {
    if (BaseUrl().isEmpty())
        return Refuse(reason, QString("اندپوینت '%1' یک هاست با آدرس خالی دارد.").arg(EndpointName(owner)));
    if (certificateMode == CertificateMode::Pinned && pinnedPublicKeyHashes.isEmpty())
        return Refuse(reason, QString("هاست '%1' در اندپوینت '%2' روی Pinned است ولی هیچ پینی ندارد.")
                                  .arg(AddressForLog(BaseUrl()), EndpointName(owner)));
    return true;
}

bool ApiEndpoint::IsValid(QString& reason) const {
    if (!enabled)
        return true;
    if (hosts.isEmpty())
        return Refuse(reason, QString("اندپوینت '%1' هیچ هاستی ندارد.").arg(EndpointName(id)));
    if (!std::ranges::all_of(hosts, [&](const ApiHost& host) { return host.IsValid(id, reason); }))
        return false;
    if (std::ranges::all_of(hosts, &ApiHost::IsRescue))
        Log::Warning(
            "Api",
            QString(
                "اندپوینت '%1' هیچ هاست امنی ندارد و همیشه روی مسیر نجات کار می‌کند.")
                .arg(EndpointName(id)));
    return true;
}

bool TimeTokenFormat::IsValid() const {
    return separator.size() == 1 && std::ranges::is_permutation(order, TimeTokenFormat().order);
}

QString ApiOptions::ServerTimePath() const {
    const QString path = serverTimePath.trimmed();
    return path.isEmpty() ? ApiOptions().serverTimePath : path;
}

const ApiEndpoint* ApiOptions::FindEndpoint(EndpointId id) const {
    const auto found = std::ranges::find(endpoints, id, &ApiEndpoint::id);
    return found == endpoints.end() ? nullptr : &*found;
}

bool ApiOptions::Validate(QString& reason) const {
    if (endpoints.isEmpty())
        return Refuse(reason, "هیچ اندپوینتی تعریف نشده است.");
    for (const ApiEndpoint& endpoint : endpoints) {
        if (FindEndpoint(endpoint.id) != &endpoint)
            return Refuse(reason, QString("شناسهی اندپوینت '%1' تکراری است.").arg(EndpointName(endpoint.id)));
    }
    if (const ApiEndpoint* main = FindEndpoint(EndpointId::Main); !main || !main->enabled)
        return Refuse(reason, "اندپوینت 'Main' تعریف نشده است — بدون آن ورود کاربر ممکن نیست.");
    if (!timeToken.IsValid())
        return Refuse(
            reason,
            "تنظیم 'timeToken' باید هر شش بخش زمان را یک بار و جداکننده‌ای تک‌نویسه داشته باشد.");
    return true;
}

} // namespace Dravelin
