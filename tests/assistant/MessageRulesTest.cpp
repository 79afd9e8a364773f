#include "assistant/SessionCredentials.h"
#include "protocol/assistant/MessageInputValidator.h"
#include "protocol/assistant/WireMessage.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Assistant {
namespace {

template <class Check, class... Arguments>
QString ErrorOf(Check check, const Arguments&... arguments) {
    try {
        check(arguments...);
        return {};
    } catch (const std::exception& error) {
        return QString::fromUtf8(error.what());
    }
}

TEST(MessageRules, ATextIsCountedInCharactersAndItsFirstFaultIsTold) {
    const QString smiley("🙂");
    const QString lone(smiley[0]);
    const std::pair<QString, QString> cases[] = {
        {smiley.repeated(500), ""},
        {"one\ttwo\r\nthree", ""},
        {smiley.repeated(501), "متن پیام نباید بیشتر از ۵۰۰ کاراکتر باشد."},
        {QString(501, u'a') + "\a", "متن پیام نباید بیشتر از ۵۰۰ کاراکتر باشد."},
        {"a" + lone, "متن پیام دارای نویسه نامعتبر است."},
        {lone + "a", "متن پیام دارای نویسه نامعتبر است."},
        {QString(smiley[1]), "متن پیام دارای نویسه نامعتبر است."},
        {" \n ", "لطفاً متن پیام یا یک دستور را وارد کنید."},
        {"", "لطفاً متن پیام یا یک دستور را وارد کنید."},
        {"a\a", "نویسه کنترلی نامعتبر در پیام وجود دارد."},
        {QString("a") + QChar(0x85) + "b", "نویسه کنترلی نامعتبر در پیام وجود دارد."},
    };
    for (const auto& [text, expected] : cases) {
        QString error = "untouched";
        EXPECT_EQ(MessageInputValidator::TryValidate(text, error), expected.isEmpty());
        EXPECT_EQ(error, expected) << text.left(10).toStdString();
    }
}

TEST(MessageRules, CredentialsThatCannotBeSentAreRefused) {
    const auto errorOf = [](const QString& username, const QString& token) {
        return ErrorOf([&] { SessionCredentials(username, token); });
    };
    EXPECT_EQ(errorOf(QString("🙂").repeated(128), QString(4096, u'~')), "");
    EXPECT_EQ(errorOf("", "a b"), "");
    EXPECT_EQ(errorOf(QString(129, u'a'), ""), "نام کاربری حداکثر ۱۲۸ کاراکتر معتبر دارد.");
    EXPECT_EQ(errorOf("a\tb", ""), "نام کاربری دارای کاراکتر نامعتبر است.");
    EXPECT_EQ(errorOf("", QString(4097, u'ب')), "طول توکن بیش از حد مجاز است.");
    EXPECT_EQ(errorOf("", "a\x7f"), "قالب توکن معتبر نیست.");
}

TEST(MessageRules, AWelcomeIsCheckedWhole) {
    const WireMessage good{.version = 1,
                           .type = "welcome",
                           .sessionId = "s",
                           .text = "سلام",
                           .commands = {{"a", "A"}, {"b", "B"}},
                           .maxMessageCharacters = 500,
                           .rateLimitMessages = 1,
                           .rateLimitWindowSeconds = 3600,
                           .heartbeatSeconds = 60};
    EXPECT_EQ(ErrorOf(ValidateWelcome, good, Greeting::Required), "");
    const auto errorWith = [&](auto spoil) {
        WireMessage message = good;
        spoil(message);
        return ErrorOf(ValidateWelcome, message, Greeting::Required);
    };
    const std::function<void(WireMessage&)> faults[] = {
        [](WireMessage& message) { message.version = 2; },
        [](WireMessage& message) { message.sessionId = " "; },
        [](WireMessage& message) { message.text = "\n"; },
        [](WireMessage& message) { message.commands.clear(); },
        [](WireMessage& message) { message.maxMessageCharacters = 501; },
        [](WireMessage& message) { message.rateLimitMessages = 0; },
        [](WireMessage& message) { message.rateLimitWindowSeconds = 3601; },
        [](WireMessage& message) { message.heartbeatSeconds = 61; },
    };
    for (const auto& fault : faults)
        EXPECT_EQ(errorWith(fault), "اطلاعات شروع سشن معتبر نیست.");
    EXPECT_EQ(errorWith([](WireMessage& message) { message.commands[1].title = " "; }), "فهرست دستورات معتبر نیست.");
    EXPECT_EQ(ErrorOf([] {
                  ValidateWelcome(WireMessage::FromUtf8(
                      R"({"version":1,"type":"welcome","sessionId":"s","text":"a","commands":[null],)"
                      R"("maxMessageCharacters":1,"rateLimitMessages":1,"rateLimitWindowSeconds":1,)"
                      R"("heartbeatSeconds":1,"unknown":{}})"));
              }),
              "اطلاعات شروع سشن معتبر نیست.");
}

TEST(MessageRules, AnImageComesFromAPlainSecureAddress) {
    const auto isValid = [](const QString& url, const QString& id = "1", const QString& caption = {}) {
        return ErrorOf(ValidateImage, WireMessage{.text = caption, .messageId = id, .imageUrl = url}).isEmpty();
    };
    EXPECT_TRUE(isValid("https://images.example.org:8443/a%20b.png?size=2", QString(64, u'1'), "تصویر"));
    for (const char* url : {"", "http://example.org/a.png", "https:///a.png", "a.png", "https://user@example.org/a.png",
                            "https://example.org/a.png#b", "https://example.org/a b.png", "https://example.org/\ta.png",
                            "https://example.org/%zz", "file:///etc/passwd"})
        EXPECT_FALSE(isValid(url)) << url;
    EXPECT_FALSE(isValid("https://example.org/" + QString(2048, u'a')));
    EXPECT_FALSE(isValid("https://example.org/a.png", QString(65, u'1')));
    EXPECT_FALSE(isValid("https://example.org/a.png", "1", "\a"));
}

TEST(MessageRules, AMessageCarriesAllMembersInOrder) {
    WireMessage message = WireMessage::Request("message");
    EXPECT_TRUE(QRegularExpression("^[0-9a-f]{32}$").match(message.requestId).hasMatch());
    message.requestId = "id";
    message.text = "سلام";
    EXPECT_EQ(message.ToUtf8(),
              R"({"version":1,"type":"message","requestId":"id","sessionId":"","text":"سلام","url":"","code":"",)"
              R"("username":"","token":"","messageId":"","imageUrl":"","imageFileName":"","retryAfterSeconds":0,)"
              R"("commands":[],"maxMessageCharacters":0,"rateLimitMessages":0,"rateLimitWindowSeconds":0,)"
              R"("heartbeatSeconds":0})");
}

} // namespace
} // namespace Dravelin::Assistant
