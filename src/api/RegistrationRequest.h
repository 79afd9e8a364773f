#pragma once

#include <QString>

#include <optional>

namespace Dravelin {

/// The registration form, as it is checked and posted. It holds a password: never log it, nor its paths.
struct RegistrationRequest {
    static inline const QString Route = "RegisterNew";
    static inline const QString UnknownOutcome =
        "نتیجهٔ ثبت‌نام مشخص نیست. ابتدا با نام کاربری و رمز خود وارد شوید.";

    RegistrationRequest();

    QString Identity;
    QString Username;
    QString Password;
    QString DisplayName;
    /// ASCII digits, without the leading zero.
    QString Mobile;
    bool IsMan = false;
    int Age = 0;
    std::optional<QString> GroupCode;
    std::optional<int> ReferralUserId;
    QString DeviceId;
    QString SmsCode;

    static void Fields(auto& self, auto&& field) {
        field("userIdentity", self.Identity);
        field("username", self.Username);
        field("password", self.Password);
        field("displayName", self.DisplayName);
        field("mobile", self.Mobile);
        field("isMan", self.IsMan);
        field("age", self.Age);
        field("groupCode", self.GroupCode);
        field("referralUserId", self.ReferralUserId);
        field("deviceId", self.DeviceId);
        field("smsCode", self.SmsCode);
    }

    QString CheckPath() const;
    QString SmsPath() const;

    /// The message of the first rule that fails; none for a valid form. Sets `ReferralUserId`.
    std::optional<QString> ValidateForm(const QString& referral);

    /// Turns Persian and Arabic-Indic digits into ASCII ones.
    static QString NormalizeDigits(QString text);
    /// Whether `value` is `min` to `max` ASCII digits.
    static bool Digits(const QString& value, int min, int max);

    /// True only for a whole, positive receipt. Anything unclear gives `UnknownOutcome`, so that the player tries to
    /// sign in instead of being told that the registration failed.
    static bool ReadReceipt(const QString& body, bool httpSuccess, int& userId, QString& error);
    static QString Message(int code);
};

} // namespace Dravelin
