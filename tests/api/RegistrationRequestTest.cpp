#include "api/RegistrationRequest.h"

#include "api/LoginRequestPaths.h"
#include "core/Record.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

RegistrationRequest ValidForm() {
    RegistrationRequest form;
    form.Username = "arash 1";
    form.Password = "12345678";
    form.DisplayName = "a&b=c";
    form.Mobile = "9120000000";
    form.Age = 7;
    form.DeviceId = "d/1";
    return form;
}

TEST(SignInPaths, EncodeEveryValueOnce) {
    EXPECT_EQ(LoginRequestPaths::ByUsername("a b", "%1&+=ش", "d~1", 115),
              "LoginByUsername2?username=a%20b&password=%251%26%2B%3D%D8%B4&deviceID=d~1&clientVersion=115");
    EXPECT_EQ(LoginRequestPaths::ByToken("", "t/", "d"), "LoginByToken2?username=&TokenUser=t%2F&deviceID=d");
    EXPECT_EQ(ValidForm().CheckPath(),
              "CheckUsernameMobile?username=arash%201&mobile=9120000000&DeviceID=d%2F1&Displayname=a%26b%3Dc");
}

TEST(RegistrationRequest, IsPostedAsTheBackendExpects) {
    RegistrationRequest form = ValidForm();
    EXPECT_THAT(form.Identity.toStdString(), testing::MatchesRegex("guest[0-9a-f]{32}"));
    form.Identity = "guest";
    ASSERT_EQ(form.ValidateForm(" ۱٢ "), std::nullopt);
    EXPECT_EQ(WriteRecord(form), R"({"userIdentity":"guest","username":"arash 1","password":"12345678",)"
                                 R"("displayName":"a&b=c","mobile":"9120000000","isMan":false,"age":7,)"
                                 R"("groupCode":null,"referralUserId":12,"deviceId":"d/1","smsCode":""})");
}

TEST(RegistrationRequest, TellsTheFirstRuleThatFails) {
    using Form = RegistrationRequest;
    const std::pair<void (*)(Form&), const char*> cases[] = {
        {[](Form& form) { form.Username = "four", form.Mobile = "1"; }, "نام کاربری"},
        {[](Form& form) { form.Username = "arash "; }, "نام کاربری"},
        {[](Form& form) { form.Username = QString(51, 'a'); }, "نام کاربری"},
        {[](Form& form) { form.Password = "1234567"; }, "رمز عبور"},
        {[](Form& form) { form.DisplayName = "four"; }, "نام نمایشی"},
        {[](Form& form) { form.Mobile = "09120000000"; }, "موبایل"},
        {[](Form& form) { form.Mobile = "۹۱۲۰۰۰۰۰۰۰"; }, "موبایل"},
        {[](Form& form) { form.Age = 81; }, "سن را"},
        {[](Form& form) { form.GroupCode = "12345678901"; }, "کد گروه"},
        {[](Form& form) { form.DeviceId = " "; }, "دستگاه"},
    };
    for (const auto& [spoil, message] : cases) {
        Form form = ValidForm();
        spoil(form);
        EXPECT_TRUE(form.ValidateForm("").value_or("").contains(message)) << message;
    }
    for (const char* referral : {"0", "-5", "+5", "12a", "2147483648"})
        EXPECT_TRUE(ValidForm().ValidateForm(referral).value_or("").contains("کد معرف")) << referral;
}

TEST(RegistrationRequest, OnlyAWholeReceiptCountsAndOnlyAClearRefusalIsExplained) {
    const QString unknown = RegistrationRequest::UnknownOutcome;
    const std::tuple<const char*, bool, int, QString> cases[] = {
        {R"({"Code": 1, "SUCCESS": true, "userid": 77})", true, 77, ""},
        {R"({"code": 1, "success": true, "userId": 77})", false, 0, unknown},
        {R"({"code": -3, "success": false})", false, 0, "این شمارهٔ موبایل قبلاً ثبت شده است."},
        {R"({"code": 1, "success": false})", true, 0, unknown},
        {R"({"code": "1", "success": true, "userId": 77})", true, 0, unknown},
        {R"({"code": 1, "success": true, "userId": 4294967373})", true, 0, unknown},
        {"[1]", true, 0, unknown},
        {"<html>", true, 0, unknown},
    };
    for (const auto& [body, httpSuccess, expectedId, expectedError] : cases) {
        int userId = -1;
        QString error;
        EXPECT_EQ(RegistrationRequest::ReadReceipt(body, httpSuccess, userId, error), expectedId > 0) << body;
        EXPECT_EQ(userId, expectedId) << body;
        EXPECT_EQ(error, expectedError) << body;
    }
}

} // namespace
} // namespace Dravelin
