#include "localserver/backend/Backend.h"
#include "settings/Dal.h"
#include "tests/support/walk/ClientWalk.h"

namespace Dravelin {
namespace {

using AccountWalk = ClientWalk;

TEST_F(AccountWalk, FromTheFirstStartThroughRegistrationToSignOutAndBack) {
    const QString password = "a&b+c%d رمز";
    Dal::setFirstRun(0);
    Dal::SetLastMessageBoardIndex(-1);
    Launch();
    Picture("start-loader");

    Reach("tutorialNext");
    for (int step = 1; step <= 6; ++step) {
        Picture(QString("tutorial-%1").arg(step));
        EXPECT_EQ(FindShown("tutorialSkip") != nullptr, step >= 2);
        Click("tutorialNext");
    }
    Reach("login");
    Picture("login");

    Click("register");
    Type("newcomer");
    Fill("registerPassword", password);
    Fill("registerName", "شهروند تازه");
    Fill("registerMobile", "0912");
    Fill("registerAge", "۲۴");
    Click("requestCode");
    EXPECT_TRUE(Shows("بدون صفر اول وارد کنید"));
    Picture("registration");
    Fill("registerMobile", "09121234567");
    EXPECT_FALSE(Shows("بدون صفر اول وارد کنید"));
    Key(Qt::Key_Return);

    Reach("smsCode");
    Type("1");
    Click("finishRegistration");
    Reach("کد پیامک اشتباه است. کد را بررسی کنید.");
    Picture("registration-code");
    Fill("smsCode", servers->Get<Local::Backend>().sms.LastTo("9121234567"));
    Click("finishRegistration");

    Reach("messagePicture");
    Picture("message-board");
    while (FindShown("تابلوی پیام‌ها"))
        Tap("closeMessage");
    const LoginData& account = servers->Accounts().ByUsername("newcomer")->profile;
    EXPECT_TRUE(Shows("شهروند تازه"));
    EXPECT_EQ(textOf(FindShown("mainGems")), QString::number(account.Gem));
    EXPECT_EQ(textOf(FindShown("mainKeys")), QString::number(account.Key));
    Picture("main-page");

    Click("quickMatch");
    Picture("quick-match-choice");
    Key(Qt::Key_Escape);
    Click("settings");
    Picture("settings");
    Key(Qt::Key_Escape);
    Click("rooms");
    Reach("ورود");
    Picture("servers");
    Key(Qt::Key_Escape);

    Relaunch();
    ReachMainPage();
    EXPECT_EQ(Https().Requests("services/LoginByToken2").size(), 1);
    EXPECT_FALSE(FindShown("تابلوی پیام‌ها"));

    Click("profile");
    Picture("profile");
    Click("signOut");
    Click("confirmSignOut");
    Reach("login");
    EXPECT_FALSE(FindShown("changeName"));

    Relaunch();
    Reach("login");
    SubmitLogin("newcomer", password);
    ReachMainPage();
    EXPECT_FALSE(Logged(Dal::GetTokenDB()));
    EXPECT_FALSE(Logged("a%26b"));
}

TEST_F(AccountWalk, ChangesNameAndPasswordAndAsksForAForgottenOne) {
    const int gems = ServerAccount().profile.Gem;
    LaunchToMainPage();
    Click("profile");
    Click("changeName");
    Fill("newName", "نام^بد");
    Click("saveName");
    EXPECT_TRUE(Shows("کارکتر غیرمجاز"));
    Picture("change-name");
    Fill("newName", "کارآگاه شب");
    Key(Qt::Key_Return);
    Key(Qt::Key_Return);
    Reach("نام نمایشی تغییر یافت!");
    EXPECT_TRUE(Shows("کارآگاه شب"));
    EXPECT_EQ(ServerAccount().profile.Gem, gems - 100);
    EXPECT_EQ(Https().Requests("services/UpdateDispalyName").size(), 1);

    Advance(3);
    Click("changePassword");
    Fill("oldPassword", Local::AccountStore::ReadyPassword);
    for (int field = 0; field < 2; ++field) {
        Key(Qt::Key_Tab);
        Type("another one");
    }
    Picture("change-password");
    Click("savePassword");
    Reach("پسورد شما بروز گردید!");
    EXPECT_TRUE(ServerAccount().HasPassword("another one"));

    Advance(3.1);
    SignOut();
    Tap("forgotPassword");
    Fill("forgotMobile", Local::AccountStore::ReadyMobile);
    Picture("forgotten-password");
    Click("sendPassword");
    Reach("رمز عبور جدید پیامک گردید!");
    EXPECT_FALSE(FindShown("forgotMobile"));
}

} // namespace
} // namespace Dravelin
