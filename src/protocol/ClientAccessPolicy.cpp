#include "protocol/ClientAccessPolicy.h"

#include "core/Json.h"

#include <QRegularExpression>

namespace Dravelin::ClientAccessPolicy {

namespace {

const char* RejectionMessage(const QString& code) {
    if (code == "ClientVersionTooOld")
        return "نسخهٔ برنامه برای ورود کافی نیست؛ برنامه را به‌روز کنید.";
    if (code == "AccountVersionNotGranted")
        return "ورود به نسخهٔ جدید هنوز برای این حساب فعال نشده است.";
    if (code == "ClientVersionRequired" || code == "ClientVersionInvalid")
        return "نسخهٔ برنامه قابل تأیید نیست؛ نسخهٔ معتبر برنامه را نصب کنید.";
    return nullptr;
}

} // namespace

int BuildVersion(const QString& applicationVersion) {
    if (applicationVersion.trimmed().isEmpty())
        throw std::invalid_argument("Missing application version.");
    const auto parts = QRegularExpression(R"(\A([0-9]+)\.([0-9]{1,2})\z)").match(applicationVersion);
    if (!parts.hasMatch())
        throw std::invalid_argument("Application version must be major.minor with at most two decimal digits.");

    bool fits = false;
    const qint64 hundredths = (parts.captured(1) + parts.captured(2).leftJustified(2, '0')).toLongLong(&fits);
    if (!fits)
        throw std::invalid_argument("Invalid application version.");
    if (hundredths < 1 || !std::in_range<int>(hundredths))
        throw std::invalid_argument("Application version is outside the supported range.");
    return int(hundredths);
}

std::optional<QString> HttpRejection(int status, const QString& json) {
    constexpr qsizetype maxLength = 4096;
    if ((status != 400 && status != 403) || json.size() > maxLength)
        return std::nullopt;
    try {
        const Json body = ParseJson(json.toUtf8(), {.maxDepth = 10});
        const auto contract = body.find("profileContractVersion");
        const auto code = body.find("code");
        if (contract != body.end() && contract->is_number_integer() && *contract == 2 && code != body.end() &&
            code->is_string() && IsAccessRejection(code->get<QString>()))
            return code->get<QString>();
        return std::nullopt;
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

bool IsAccessRejection(const QString& code) {
    return RejectionMessage(code) != nullptr;
}

QString PersianMessage(const QString& code) {
    const char* message = RejectionMessage(code);
    return message ? message : "پروفایل فعلاً در دسترس نیست؛ دوباره تلاش کنید.";
}

std::optional<qint64> ParseSyncVersionHeader(const std::optional<QString>& text) {
    if (!text)
        return std::nullopt;
    bool fits = false;
    const qint64 version = text->toLongLong(&fits);
    if (!fits || !std::ranges::all_of(*text, [](QChar digit) { return digit >= u'0' && digit <= u'9'; }))
        throw std::invalid_argument("Invalid user sync commit receipt.");
    return version;
}

} // namespace Dravelin::ClientAccessPolicy
