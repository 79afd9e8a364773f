#include "clans/client/ClanRights.h"

#include <QHash>

namespace Dravelin::Clans {

bool ClanRights::CanRemove(const ClanMembership& member) const {
    if (IsViewer(member) || member.UserType <= ClanMembership::Creator)
        return false;
    return IsStaff || (Viewer && Viewer->UserType == ClanMembership::Creator);
}

bool ClanRights::CanChangeRank(const ClanMembership& member) const {
    if (IsViewer(member) || member.UserType <= ClanMembership::Creator)
        return false;
    return IsStaff || (Viewer && Viewer->UserType <= ClanMembership::Leader && Viewer->UserType < member.UserType);
}

QString ErrorText(const ApiError& error) {
    static const QString noRight = "دسترسی لازم برای این کار را ندارید.";
    static const QString unclearMembership = "اطلاعات عضویت کلن نیازمند بررسی سرور است.";
    static const QHash<QString, QString> texts{
        {"VIP_TEMPORARILY_BLOCKED", "گیرنده موقتاً امکان دریافت ویژه ندارد."},
        {"INSUFFICIENT_TREASURY_BALANCE", "موجودی خزانه کافی نیست."},
        {"RECIPIENT_NOT_A_CURRENT_MEMBER", "این کاربر دیگر عضو تأییدشده کلن نیست."},
        {"CLAN_CREATOR_REQUIRED", noRight},
        {"CLAN_RESPONSIBILITY_PERMISSION_REQUIRED", noRight},
        {"MEMBER_LIST_CHANGED", "فهرست اعضا تغییر کرده؛ از ابتدا دریافت کنید."},
        {"CLAN_OPERATION_UNRESOLVED", "ابتدا نتیجه پاداش قبلی را پیگیری کنید."},
        {"ORDINARY_ACCOUNT_REQUIRED", "گیرنده باید حساب عادی داشته باشد."},
        {"INVALID_RESPONSIBILITY_TITLE", "مسئولیت باید متن ساده یک خطی و حداکثر ۸۰ کاراکتر باشد."},
        {"MINUTES_REQUIRED", "فعالیت گیرنده به حداقل موردنیاز نرسیده است."},
        {"AMBIGUOUS_VIEWER_MEMBERSHIP", unclearMembership},
        {"CLAN_MEMBER_DATA_INVALID", unclearMembership},
        {"VIP_INTEGRATION_NOT_ENABLED", "اعطای ویژه فعلاً در سرویس فعال نیست."},
        {"QUOTA_UNAVAILABLE", "این سهمیه دیگر قابل تخصیص نیست؛ فهرست را بروز کنید."},
        {"RECENT_OR_UNDATED_BAN", "شرط سابقه مسدودیت برای اعطا برقرار نیست."},
    };
    constexpr int unauthorized = 401;
    if (error.HttpStatus == unauthorized)
        return "نشست معتبر نیست؛ دوباره وارد حساب شوید.";
    return texts.value(error.Message, error.OperationMayHaveCompleted
                                          ? "نتیجه مشخص نیست؛ همان درخواست را پیگیری کنید و عملیات تازه نسازید."
                                          : "دریافت یا ثبت اطلاعات انجام نشد؛ دوباره تلاش کنید.");
}

QString RemovalStatus(const ApiResult<int>& result) {
    if (result.IsFailure())
        return result.Error().OperationMayHaveCompleted ? "نتیجهٔ اخراج مشخص نیست. وضعیت عضو را در فهرست بررسی کنید."
                                                        : ErrorText(result.Error());
    switch (result.Value()) {
    case 1: return "عضو از کلن اخراج شد.";
    case -7: return "عضویت این کاربر در کلن پیدا نشد.";
    case -5: return "اجازهٔ اخراج این عضو را ندارید.";
    case -3: return "احراز هویت انجام نشد. دوباره وارد حساب شوید.";
    default: return QString("سرویس اخراج عضو را تأیید نکرد. کد %1").arg(result.Value());
    }
}

QString RankChangeStatus(const ApiResult<int>& result) {
    if (result.IsFailure())
        return result.Error().OperationMayHaveCompleted ? "نتیجه تغییر مشخص نیست؛ فهرست اعضا را بروز کنید."
                                                        : ErrorText(result.Error());
    return result.Value() == 1 ? "تغییر عضویت ثبت شد." : "تغییر انجام نشد؛ مجوز یا وضعیت عضو را بررسی کنید.";
}

} // namespace Dravelin::Clans
