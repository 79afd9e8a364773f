#include "services/legacy/MorvaneService.h"

#include "api/RegistrationRequest.h"
#include "engine/platform/Platform.h"
#include "protocol/messages/Message.h"
#include "services/legacy/CallParts.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"

namespace Dravelin {

namespace {

constexpr int DisplayNamePrice = 100;
constexpr int MinDisplayNameLength = 5;
constexpr int MaxDisplayNameLength = 120;
constexpr int MinPasswordLength = 8;
constexpr int MobileLength = 10;
constexpr int MinAge = 7;
constexpr int MaxAge = 80;

constexpr auto InvalidInput = "لطفا اطلاعات را بصورت صحیح وارد نمایید!";
constexpr auto NotBannedOrUnknown = "شما یا بن نیستید و یا این کاربر پیدا نشد!";

void ShowBlocking(const char* text) {
    Notice{text, 3, true}.Show();
}

/// A failure handler for the calls that answer on their own panel.
auto TellOfflineOn(QPointer<QQuickItem> message) {
    return [message](CallFailure) { setText(message, Notices::OfflineBlocking.text); };
}

QString DisplayNameProblem(const QString& name) {
    static const QRegularExpression separators("[|$^`]");
    if (CachedAccount().Gem < DisplayNamePrice)
        return "الماس کافی ندارید!";
    if (name.isEmpty())
        return "نام نمایشی را وارد نمایید";
    if (name.size() < MinDisplayNameLength)
        return "طول نام کاربری حداقل باید 5 کارکتر باشد!";
    if (name.size() > MaxDisplayNameLength)
        return "نام همراه کدهای رنگ نباید بیشتر از ۱۲۰ نویسه باشد.";
    if (name.contains(separators) || name.contains(Message::CharsVallidator) || UIManager::checkEmoji(name))
        return "استفاده از کارکتر غیرمجاز در نام جدید!";
    return {};
}

QString RecoveryProblem(const QString& code) {
    if (code == "0" || code == "-3")
        return "خطا در فرآیند بازیابی و ثبت، مجددا اقدام نمایید!";
    if (code == "-1")
        return "عملیات بازیابی موفقیت آمیز نبود، مجددا تلاش نمایید!";
    if (const QStringList parts = code.split(':'); parts.size() > 1 && parts[1] != "0")
        return parts[1] + " ثانیه دیگر صبر کنید";
    return "محدودیت ارسال پیامک؛ لطفا حداقل 3 دقیقه دیگر تلاش نمایید!";
}

const char* PasswordChangeNotice(const QString& code) {
    static const QHash<QString, const char*> notices = {
        {"1", "پسورد شما بروز گردید!"},
        {"0", Notices::OfflineBlocking.text},
        {"-1",
         "مقادیر وارد شده صحیح و معتبر نمی‌باشد؛ مجددا تلاش نمایید!"},
        {"-2", "خطای ناخواسته در بروزرسانی، مجدد سعی کنید!"},
        {"-3", "رمز عبور قدیمی شما اشتباه است!"},
    };
    return notices.value(code, "خطا ناخواسته! مجدد اقدام نمایید!");
}

const char* BanCheckProblem(const QString& mobile) {
    if (mobile.startsWith('0'))
        return "شماره را بدون صفر ابتدا وارد نمایید!";
    if (mobile.size() != MobileLength)
        return "ظول باید 10 عدد باشد";
    if (!RegistrationRequest::Digits(mobile, MobileLength, MobileLength))
        return "ورودی عدد فقط مجاز است!";
    return nullptr;
}

void ShowBanState(const std::optional<UserStateDB>& user) {
    if (!user)
        return Notice{NotBannedOrUnknown}.Show();
    if (user->state != UserStateDB::State::Block)
        return Notice{"شما بن نیستید !"}.Show();
    show(UIManager::instance->panelBan);
    setText(UIManager::instance->txtBanDate, UIManager::PersianDate(user->BlockTill));
}

} // namespace

void MorvaneService::UpdateDisplayName() {
    const QPointer ui = UIManager::instance;
    const QString name = textOf(ui->txtProfileNewDisplayname);
    const QString problem = DisplayNameProblem(name);
    setText(ui->txtProfileDisplaynameMessage, problem);
    if (!problem.isEmpty())
        return;

    const auto rename = [=, this](GemTurn turn) {
        RenewAccount([=, this](bool isRead) {
            const QString obstacle = isRead ? DisplayNameProblem(name) : Notices::OfflineBlocking.text;
            setText(ui->txtProfileDisplaynameMessage, obstacle);
            if (obstacle.isEmpty())
                SendDisplayName(name, turn);
        });
    };
    InGemTurn(rename, [] {});
}

void MorvaneService::SendDisplayName(const QString& name, GemTurn turn) {
    const QPointer ui = UIManager::instance;
    const auto accept = [=, this, account = AccountMark()] {
        if (!account.Change([&](LoginData& cached) { cached.DisplayName = name; }))
            return;
        setText(ui->txtProfileDisplayname, name);
        setText(ui->txtProfileNewDisplayname, {});
        setText(ui->txtProfileDisplaynameMessage, {});
        hide(ui->panelChangeDisplayname);
        PayInTurn(DisplayNamePrice, [turn](bool, bool) { Notice{"نام نمایشی تغییر یافت!", 2}.Show(); });
    };
    const auto use = [=](bool isChanged) {
        if (isChanged)
            return accept();
        setText(ui->txtProfileDisplaynameMessage, "خطا در عملیات و یا نام جدید تکراری است، لطفا مجدد تلاش نمایید!");
    };
    // The answer alone may have been lost.
    const auto ask = [=, this, old = CachedAccount().DisplayName](CallFailure) {
        RenewAccount([=](bool) {
            if (name != old && CachedAccount().DisplayName == name)
                return accept();
            setText(ui->txtProfileDisplaynameMessage, Notices::OfflineBlocking.text);
        });
    };
    Call({},
         MethodAddress(
             "UpdateDispalyName",
             {{"username", CachedAccount().Username}, {"TokenUser", Dal::GetTokenDB()}, {"newDisplayname", name}}),
         Reply::Marker(use), ask);
}

void MorvaneService::ForgotPassword() {
    const QPointer ui = UIManager::instance;
    const QString mobile = RegistrationRequest::NormalizeDigits(textOf(ui->txtForgotMobile));
    if (mobile.size() != MobileLength)
        return setText(ui->txtForgotMessage, InvalidInput);
    setText(ui->txtForgotMessage, {});

    const auto use = [ui](const QString& reply) {
        if (const QString code = Reply::WithoutQuotes(reply).toLower(); code != "1")
            return setText(ui->txtForgotMessage, RecoveryProblem(code));
        show(ui->panelLogin);
        hide(ui->panelForgotPassword);
        setText(ui->txtForgotUsername, {});
        setText(ui->txtForgotMobile, {});
        ShowBlocking("رمز عبور جدید پیامک گردید!");
    };
    Call({},
         MethodAddress("ForgotPassword3", {{"mobile", mobile}, {"deviceID", Platform::Current().device->Identifier()}}),
         Reply::Text(use), TellOfflineOn(ui->txtForgotMessage));
}

void MorvaneService::ChangePassword() {
    const QPointer ui = UIManager::instance;
    const QString oldPassword = textOf(ui->txtChangePassOldPass);
    const QString newPassword = textOf(ui->txtChangePassNewPass);
    const QString repeated = textOf(ui->txtChangePassNewPassRepeat);
    if (std::min({oldPassword.size(), newPassword.size(), repeated.size()}) < MinPasswordLength)
        return ShowBlocking(InvalidInput);
    if (newPassword != repeated)
        return ShowBlocking("پسورد و تکرار آن یکسان نمی‌باشد!");

    const auto use = [ui](const QString& code) {
        ShowBlocking(PasswordChangeNotice(code));
        if (code != "1")
            return;
        setText(ui->txtChangePassOldPass, {});
        setText(ui->txtChangePassNewPass, {});
        setText(ui->txtChangePassNewPassRepeat, {});
        hide(ui->panelChangePassword);
    };
    Call(CallKind::Telling(Notices::OfflineBlocking),
         MethodAddress("ChangePassword", {{"TokenUser", Dal::GetTokenDB()},
                                          {"username", CachedAccount().Username},
                                          {"oldPass", oldPassword},
                                          {"newPass", newPassword}}),
         Reply::Text(use));
}

void MorvaneService::UpdateAge(Callback<bool> onFinish) {
    const int age = RegistrationRequest::NormalizeDigits(textOf(UIManager::instance->txtAgePanelAge)).toInt();
    if (age < MinAge || age > MaxAge) {
        Notice{"لطفا سن را یک عدد بین 7 تا 80 وارد نمایید!"}.Show();
        return onFinish(false);
    }

    const auto use = [onFinish](const QString& reply) {
        const QString word = Reply::WithoutQuotes(reply).trimmed().toLower();
        if (word != "true" && word != "false")
            Notice{"خطا در برقراری ارتباط با سرور بررسی! از پشتیبانی کمک بخواهید."}.Show();
        onFinish(word == "true");
    };
    Call({Notices::Offline, {"خطا در برقراری ارتباط با سرور بازار!"}},
         MethodAddress("UpdateAge", {{"age", age}, {"TokenUser", CachedAccount().Token}}), Reply::Text(use),
         Answering(onFinish, false));
}

void MorvaneService::GetIsBanned() {
    const QString mobile = RegistrationRequest::NormalizeDigits(textOf(UIManager::instance->txtLoginMobileLimit));
    if (const char* problem = BanCheckProblem(mobile))
        return Notice{problem}.Show();

    const auto read = [](const QString& reply) {
        if (reply == "-1")
            Notice{"خطا در مراحل بررسی یا شماره بدرستی وارد نشده؛ مجددا اقدام نمایید!"}.Show();
        else if (reply == "-2")
            Notice{NotBannedOrUnknown}.Show();
        else
            return Reply::Record<UserStateDB>(ShowBanState)(reply);
        return true;
    };
    Call(CallKind::Telling(Notices::Offline), MethodAddress("GetIsBanned", {{"mobile", mobile}}), read);
}

} // namespace Dravelin
