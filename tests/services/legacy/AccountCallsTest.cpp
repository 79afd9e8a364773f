#include "tests/services/legacy/ServiceTest.h"

#include "localserver/backend/Backend.h"
#include "protocol/ClientAccessPolicy.h"
#include "settings/Dal.h"

namespace Dravelin {
namespace {

using Local::AccountStore;
using Local::Fault;

const QString OddPassword = "a&b=c+d%20 رمز#";
const QString Mobile = "9351112233";

struct AccountCallsTest : ServiceTest {
    QString Login(const QString& username, const QString& password) {
        setText(ui->txtLoginUsername, username);
        setText(ui->txtLoginPassword, password);
        service->DoLogin();
        Settle();
        return textOf(ui->txtLoginMessage);
    }

    QString StartRegistration(const QString& username = "newcomer") {
        show(ui->panelRegister);
        setText(ui->txtRegisterUsername, username);
        setText(ui->txtRegisterPassword, OddPassword);
        setText(ui->txtRegisterName, "مهمان & دوستان");
        setText(ui->txtRegisterNumber, Mobile);
        setText(ui->txtAge, "۲۱");
        service->RegisterStart();
        service->RegisterStart();
        Settle();
        return textOf(ui->txtRegisterMessage);
    }

    QString FinishRegistration(const QString& code) {
        setText(ui->txtRegisterFinallCode, code);
        service->RegisterFinall();
        service->RegisterFinall();
        Settle();
        return textOf(ui->txtRegisterFianllMesage);
    }

    QString SmsCode() { return servers->Get<Local::Backend>().sms.LastTo(Mobile); }
};

TEST_F(AccountCallsTest, LoginSaysWhatIsWrongAndKeepsWhatWasTyped) {
    EXPECT_EQ(Login("", "12345678"), "لطفا نام کاربری و رمز عبور را وارد نمایید!");
    EXPECT_EQ(Login("four", "12345678"), "طول نام کاربری حداقل باید 5 کارکتر باشد!");
    EXPECT_EQ(Login("player", "1234567"), "طول رمز عبور حداقل باید 8 کارکتر باشد!");
    EXPECT_TRUE(Sent("Login").isEmpty());

    EXPECT_EQ(Login("player", "wrong one"),
              "نام کاربری یا رمز عبور صحیح نمی‌باشد و یا محدود شده اید!");
    for (const Fault& fault : {Fault::Rubbish(), Fault::Dropped()}) {
        Https().SetFault("services/Login", fault, 1);
        EXPECT_EQ(Login("player", AccountStore::ReadyPassword), "ارتباط اینترتی خود را بررسی نمایید!");
    }
    servers->Get<Local::Backend>().lowestClientVersion = 9900;
    EXPECT_EQ(Login("player", AccountStore::ReadyPassword), ClientAccessPolicy::PersianMessage("ClientVersionTooOld"));

    EXPECT_FALSE(game->accepted);
    EXPECT_EQ(textOf(ui->txtLoginPassword), AccountStore::ReadyPassword);
    EXPECT_FALSE(Logged("password="));
}

TEST_F(AccountCallsTest, ALoginThatANewerEntryOvertookIsDropped) {
    setText(ui->txtLoginUsername, "player");
    setText(ui->txtLoginPassword, AccountStore::ReadyPassword);
    Hold("Login", [&] { service->DoLogin(); });
    game->BeginAccountEntry();
    Release();
    EXPECT_FALSE(game->accepted);
}

TEST_F(AccountCallsTest, TheSavedTokenIsRefusedOnlyByTheBackendsWord) {
    SignIn();
    const auto signIn = [&](const QString& token) {
        service->LoginByToken(token, "player", Hear(), [&] { heard += "unreachable"; });
        Settle();
    };
    signIn(Dal::GetTokenDB());
    signIn("stale");
    Answer("LoginByToken2", "");
    signIn(Dal::GetTokenDB());
    Answer("LoginByToken2", "<html>");
    signIn(Dal::GetTokenDB());
    servers->Get<Local::Backend>().lowestClientVersion = 9900;
    signIn(Dal::GetTokenDB());
    EXPECT_EQ(heard, (QStringList{"account", "refused", "none", "unreachable", "refusedClientVersionTooOld"}));
}

TEST_F(AccountCallsTest, RegistrationGoesFromTheFormToTheSignedInAccount) {
    EXPECT_EQ(StartRegistration("player"), "این نام کاربری قابل استفاده نیست. نام دیگری انتخاب کنید.");
    Answer("SendSms", "120");
    EXPECT_EQ(StartRegistration(), "120 ثانیهٔ دیگر صبر کنید.");
    Answer("SendSms", "soon");
    EXPECT_EQ(StartRegistration(),
              "اتصال به سرویس ثبت‌نام برقرار نشد. دوباره تلاش کنید.");
    EXPECT_EQ(StartRegistration(), "");
    EXPECT_EQ(Sent("SendSms").size(), 3);
    ASSERT_TRUE(isShown(ui->panelRegisterFinall));
    EXPECT_EQ(textOf(ui->txtRegisterFinallMobile), "(+98" + Mobile + ")");

    EXPECT_EQ(FinishRegistration("12a"), "کد پیامک را فقط با رقم وارد کنید.");
    EXPECT_EQ(FinishRegistration("۱"), "کد پیامک اشتباه است. کد را بررسی کنید.");
    EXPECT_EQ(FinishRegistration(SmsCode()), "");
    EXPECT_EQ(Sent("RegisterNew").size(), 2);
    EXPECT_EQ(game->accepted.value().DisplayName, "مهمان & دوستان");
    EXPECT_EQ(game->accepted.value().Age, 21);
}

TEST_F(AccountCallsTest, ARegistrationWhoseAnswerIsLostSendsThePlayerToSignIn) {
    StartRegistration();
    Https().SetFault("services/RegisterNew", Fault::Lost(), 1);
    EXPECT_TRUE(FinishRegistration(SmsCode()).startsWith("نتیجهٔ ثبت‌نام مشخص نیست."));
    EXPECT_EQ(Login("newcomer", OddPassword), "");
    EXPECT_TRUE(game->accepted);
}

TEST_F(AccountCallsTest, ARegistrationDoesNotEnterAnotherAccount) {
    StartRegistration();
    Answer("LoginByUsername2", R"({"LoginOk":true,"ID":5,"Token":"t"})");
    FinishRegistration(SmsCode());
    EXPECT_FALSE(game->accepted);
    EXPECT_EQ(textOf(ui->txtLoginMessage), "حساب ساخته شد. برای ورود، نام کاربری و رمز خود را وارد کنید.");
}

TEST_F(AccountCallsTest, ANewDisplayNameIsCheckedAndPaidFor) {
    SignIn();
    const int gems = Cached().Gem;
    const auto rename = [&](const QString& name) {
        setText(ui->txtProfileNewDisplayname, name);
        service->UpdateDisplayName();
        Settle();
        return textOf(ui->txtProfileDisplaynameMessage);
    };
    for (const QString& name : QStringList{"", "four", QString(121, 'n'), "na^me", "na`me", "name~*!%", "name😀"})
        EXPECT_NE(rename(name), "") << name.toStdString();
    EXPECT_TRUE(Sent("UpdateDispalyName").isEmpty());
    EXPECT_NE(rename(Cached().DisplayName), "");

    const QString name(120, 'n');
    EXPECT_EQ(rename(name), "");
    EXPECT_EQ(Notice(), "نام نمایشی تغییر یافت!");
    for (const LoginData& account : {Cached(), OnServer(), Dal::GetLoginData().value()}) {
        EXPECT_EQ(account.DisplayName, name);
        EXPECT_EQ(account.Gem, gems - 100);
    }
    Cached().Gem = 99;
    EXPECT_EQ(rename("another"), "الماس کافی ندارید!");
}

TEST_F(AccountCallsTest, ANewDisplayNameIsNeverFree) {
    SignIn();
    int gems = Cached().Gem;
    const auto rename = [&](const QString& name) {
        setText(ui->txtProfileNewDisplayname, name);
        service->UpdateDisplayName();
        Settle();
        return OnServer().DisplayName == name;
    };
    Https().SetFault("services/getBaseData", Fault::Dropped(), 1);
    EXPECT_FALSE(rename("unread"));
    EXPECT_EQ(textOf(ui->txtProfileDisplaynameMessage), Notices::OfflineBlocking.text);
    OnServer().Gem = 99;
    EXPECT_FALSE(rename("too dear"));
    EXPECT_EQ(textOf(ui->txtProfileDisplaynameMessage), "الماس کافی ندارید!");
    EXPECT_TRUE(Sent("UpdateDispalyName").isEmpty());

    Cached().Gem = OnServer().Gem = gems;
    // The second reading is of after the name was taken.
    Https().SetFault("services/UpdateDispalyName", Fault::Late(), 1);
    setText(ui->txtProfileNewDisplayname, "read once");
    service->UpdateDisplayName();
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() > 0; }));
    Https().SetFault("services/getBaseData", Fault::Dropped(), 1);
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(OnServer().Gem, gems -= 100);

    Https().SetFault("services/UpdateDispalyName", Fault::Lost(), 1);
    EXPECT_TRUE(rename("unanswered"));
    EXPECT_EQ(Cached().DisplayName, "unanswered");
    EXPECT_EQ(OnServer().Gem, gems -= 100);

    for (const Fault& fault : {Fault::Dropped(), Fault::Lost()}) {
        Https().SetFault("services/UpdateGem", fault, 1);
        EXPECT_TRUE(rename("paid at the second try" + QString::number(gems)));
        EXPECT_EQ(OnServer().Gem, gems -= 100);
    }
    EXPECT_EQ(Cached().Gem, gems);
}

TEST_F(AccountCallsTest, ThePasswordIsChangedAndRecovered) {
    SignIn();
    const auto change = [&](const QString& old, const QString& repeated) {
        setText(ui->txtChangePassOldPass, old);
        setText(ui->txtChangePassNewPass, OddPassword);
        setText(ui->txtChangePassNewPassRepeat, repeated);
        service->ChangePassword();
        Settle();
        return Notice();
    };
    EXPECT_EQ(change(AccountStore::ReadyPassword, "something else"),
              "پسورد و تکرار آن یکسان نمی‌باشد!");
    EXPECT_EQ(change("not the old one", OddPassword), "رمز عبور قدیمی شما اشتباه است!");
    EXPECT_EQ(change(AccountStore::ReadyPassword, OddPassword), "پسورد شما بروز گردید!");
    EXPECT_TRUE(servers->Accounts().Ready().HasPassword(OddPassword));

    const auto recover = [&] {
        setText(ui->txtForgotMobile, AccountStore::ReadyMobile);
        service->ForgotPassword();
        Settle();
        return textOf(ui->txtForgotMessage);
    };
    Answer("ForgotPassword3", "\"Wait:45\"");
    EXPECT_EQ(recover(), "45 ثانیه دیگر صبر کنید");
    Answer("ForgotPassword3", "\"Wait:0\"");
    EXPECT_TRUE(recover().startsWith("محدودیت ارسال پیامک"));
    EXPECT_EQ(recover(), "");
    EXPECT_TRUE(isShown(ui->panelLogin));
    EXPECT_EQ(Login("player", servers->Get<Local::Backend>().sms.LastTo(AccountStore::ReadyMobile)), "");
}

TEST_F(AccountCallsTest, OnlyAnAgeFromSevenToEightyIsSent) {
    SignIn();
    for (const char* age : {"6", "81", "", "old", "7", "80"}) {
        setText(ui->txtAgePanelAge, age);
        service->UpdateAge(Hear());
        Settle();
    }
    EXPECT_EQ(heard.join(' '), "false false false false true true");
    EXPECT_EQ(OnServer().Age, 80);
}

TEST_F(AccountCallsTest, TheBanCheckShowsUntilWhen) {
    const auto check = [&](const QString& mobile) {
        setText(ui->txtLoginMobileLimit, mobile);
        service->GetIsBanned();
        Settle();
        return Notice();
    };
    EXPECT_EQ(check("0912000000"), "شماره را بدون صفر ابتدا وارد نمایید!");
    EXPECT_EQ(check("912000000x"), "ورودی عدد فقط مجاز است!");
    EXPECT_EQ(check("9129999999"), "شما یا بن نیستید و یا این کاربر پیدا نشد!");
    EXPECT_EQ(check(AccountStore::ReadyMobile), "شما بن نیستید !");
    Answer("GetIsBanned", "{");
    EXPECT_EQ(check(AccountStore::ReadyMobile), Notices::Offline.text);

    OnServer().LastState = R"({"state":2,"BlockTill":"2099-06-10T12:00:00"})";
    check(AccountStore::ReadyMobile);
    EXPECT_TRUE(isShown(ui->panelBan));
    EXPECT_TRUE(textOf(ui->txtBanDate).startsWith("1478/03/"));
}

} // namespace
} // namespace Dravelin
