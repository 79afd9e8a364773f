#include "api/RegistrationRequest.h"

#include "api/LoginRequestPaths.h"
#include "core/Json.h"

#include <QUuid>

namespace Dravelin {

using LoginRequestPaths::Encode;

namespace {

bool HasLength(const QString& text, int min, int max) {
    return text.size() >= min && text.size() <= max;
}

bool IsName(const QString& text, int max) {
    return HasLength(text, 5, max) && text == text.trimmed();
}

Json MemberOf(const Json& object, const QString& name) {
    for (const auto& [key, value] : object.items()) {
        if (QString::fromStdString(key).compare(name, Qt::CaseInsensitive) == 0)
            return value;
    }
    return nullptr;
}

std::optional<int> IntegerOf(const Json& value) {
    const bool fits = value.is_number_unsigned() ? std::in_range<int>(value.get<quint64>())
                                                 : value.is_number_integer() && std::in_range<int>(value.get<qint64>());
    return fits ? std::optional(value.get<int>()) : std::nullopt;
}

} // namespace

RegistrationRequest::RegistrationRequest() : Identity("guest" + QUuid::createUuid().toString(QUuid::Id128)) {}

QString RegistrationRequest::CheckPath() const {
    return "CheckUsernameMobile?username=" + Encode(Username) + "&mobile=" + Encode(Mobile) +
           "&DeviceID=" + Encode(DeviceId) + "&Displayname=" + Encode(DisplayName);
}

QString RegistrationRequest::SmsPath() const {
    return "SendSms?mobile=" + Encode(Mobile) + "&deviceID=" + Encode(DeviceId);
}

std::optional<QString> RegistrationRequest::ValidateForm(const QString& referral) {
    if (!IsName(Username, 50))
        return "نام کاربری باید بین ۵ تا ۵۰ نویسه و بدون فاصله در ابتدا و انتها باشد.";
    if (!HasLength(Password, 8, 256))
        return "رمز عبور باید بین ۸ تا ۲۵۶ نویسه باشد.";
    if (!IsName(DisplayName, 120))
        return "نام نمایشی باید بین ۵ تا ۱۲۰ نویسه و بدون فاصله در ابتدا و انتها باشد.";
    if (!Digits(Mobile, 10, 14) || Mobile.startsWith('0'))
        return "شمارهٔ موبایل را با ۱۰ تا ۱۴ رقم و بدون صفر اول وارد کنید.";
    if (Age < 7 || Age > 80)
        return "سن را بین ۷ تا ۸۰ سال وارد کنید.";
    if (GroupCode && GroupCode->size() > 10)
        return "کد گروه حداکثر ۱۰ نویسه است.";
    if (DeviceId.trimmed().isEmpty() || DeviceId.size() > 512)
        return "شناسهٔ دستگاه در دسترس نیست.";

    ReferralUserId.reset();
    const QString digits = NormalizeDigits(referral.trimmed());
    if (digits.isEmpty())
        return std::nullopt;
    if (!Digits(digits, 1, std::numeric_limits<int>::max()) || digits.toInt() <= 0)
        return "کد معرف باید یک عدد مثبت باشد. اگر معرف ندارید این فیلد را خالی بگذارید.";
    ReferralUserId = digits.toInt();
    return std::nullopt;
}

QString RegistrationRequest::NormalizeDigits(QString text) {
    for (QChar& character : text) {
        if ((character >= u'۰' && character <= u'۹') || (character >= u'٠' && character <= u'٩'))
            character = QChar('0' + character.digitValue());
    }
    return text;
}

bool RegistrationRequest::Digits(const QString& value, int min, int max) {
    return HasLength(value, min, max) &&
           std::ranges::all_of(value, [](QChar character) { return character >= u'0' && character <= u'9'; });
}

bool RegistrationRequest::ReadReceipt(const QString& body, bool httpSuccess, int& userId, QString& error) {
    userId = 0;
    error = UnknownOutcome;
    Json receipt;
    try {
        receipt = ParseJson(body.toUtf8(), JsonOptions::Lenient());
    } catch (const JsonError&) {
        return false;
    }

    const std::optional<int> code = IntegerOf(MemberOf(receipt, "code"));
    const Json success = MemberOf(receipt, "success");
    if (!code || !success.is_boolean())
        return false;
    if (!success.get<bool>()) {
        error = Message(*code);
        return false;
    }
    const int id = IntegerOf(MemberOf(receipt, "userId")).value_or(0);
    if (!httpSuccess || *code != 1 || id <= 0)
        return false;
    userId = id;
    error.clear();
    return true;
}

QString RegistrationRequest::Message(int code) {
    switch (code) {
    case 0: return "ارتباط با سرویس ثبت‌نام تأیید نشد. دوباره تلاش کنید.";
    case -1: return "اطلاعات فرم معتبر نیست. اطلاعات واردشده را بررسی کنید.";
    case -2: return "این نام کاربری قابل استفاده نیست. نام دیگری انتخاب کنید.";
    case -3: return "این شمارهٔ موبایل قبلاً ثبت شده است.";
    case -4: return "ثبت‌نام با این مشخصات مجاز نیست.";
    case -5: return "این نام نمایشی قبلاً ثبت شده است.";
    case -6: return "ثبت‌نام در حال حاضر غیرفعال است.";
    case -7:
    case -8:
    case -9: return "کد پیامک معتبر نیست یا منقضی شده است. کد جدید بگیرید.";
    case -11: return "کد پیامک اشتباه است. کد را بررسی کنید.";
    case -12: return "این شناسه قبلاً ثبت شده است. از صفحهٔ ورود وارد حساب شوید.";
    case -13:
        return "آیتم‌های اولیهٔ حساب در دسترس نیستند. لطفاً بعداً ثبت‌نام کنید.";
    case -99:
        return "سرویس ثبت‌نام با خطا روبه‌رو شد. لطفاً بعداً تلاش کنید.";
    default: return UnknownOutcome;
    }
}

} // namespace Dravelin
