#include "tests/services/legacy/ServiceTest.h"

#include "core/Setting.h"
#include "services/legacy/LinkSettings.h"

namespace Dravelin {
namespace {

using LinksTest = ServiceTest;

TEST_F(LinksTest, EveryLinkLeadsToATargetOfItsOwnOrNowhere) {
    const QByteArrayList operations{"FollowInstaGame", "GotoInstagramKv", "GotoTelegramChanal", "GotoTelegramGroup",
                                    "GotoWebsite",     "GotoRubino",      "GotoRubikaChannel",  "GotoRubikaGroup",
                                    "GotoRubikaLive",  "GotoSupport",     "GotoReport",         "GotoYoutube",
                                    "GotoAparat",      "SendSupport"};
    const auto openAll = [&](bool isSet) {
        for (const QByteArray& operation : operations) {
            EXPECT_EQ(service->HasTarget(operation), isSet) << operation.toStdString();
            EXPECT_TRUE(QMetaObject::invokeMethod(service, operation));
        }
    };
    openAll(false);
    EXPECT_TRUE(phone->opened.isEmpty());

    LinkSettings& links = Setting<LinkSettings>();
    LinkSettings::Fields(links, [](std::string_view name, QString& target) {
        target = "https://example.org/" + QString::fromUtf8(name.data(), name.size());
    });
    links.instagram = "instagram://user?username=game";
    links.supportSms = "3000";
    openAll(true);
    EXPECT_EQ(QSet(phone->opened.begin(), phone->opened.end()).size(), operations.size());
    EXPECT_TRUE(phone->opened.contains(QUrl("https://example.org/website?lang=0")));
    EXPECT_TRUE(phone->opened.contains(QUrl("sms:3000")));
}

TEST_F(LinksTest, AUserNameCannotAddToTheSupportMail) {
    Setting<LinkSettings>().supportEmail = "help@example.org";
    game->LanguageIndex = 1;
    game->CashUserData = std::make_shared<LoginData>(LoginData{.Username = "a&bcc=b"});
    service->SendSupport();
    EXPECT_EQ(
        phone->opened.value(0).toEncoded(),
        "mailto:help@example.org?subject=Dravelin%20support%20Request%20from%20a%26bcc%3Db&body=Write%20your%20problem%3A");
}

TEST_F(LinksTest, TheInvitationAndTheStorePageAreAndroids) {
    SignIn();
    Setting<LinkSettings>() = {"bazaar://details?id=", "the.store", "bazaar page", "maiket page", "own page"};
    service->SendRefral();
    EXPECT_FALSE(service->HasTarget("SendRefral"));
    EXPECT_TRUE(phone->intents.isEmpty());

    phone->sdkLevel = 30;
    game->Store = ApplicationStore::Maiket;
    service->SendRefral();
    service->SetComment();
    ASSERT_EQ(phone->intents.size(), 2);
    EXPECT_TRUE(phone->intents[0].extras["android.intent.extra.TEXT"].endsWith(
        "ممنون\n\nکد معرف من:1001\n\nلینک دانلود:\nmaiket page"));
    EXPECT_EQ(phone->intents[1].data, "bazaar://details?id=test.package");
}

} // namespace
} // namespace Dravelin
