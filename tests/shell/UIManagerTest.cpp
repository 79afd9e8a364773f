#include "shell/UIManager.h"

#include "api/RegistrationRequest.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

QString Text(std::initializer_list<char32_t> points) {
    return QString::fromUcs4(points.begin(), qsizetype(points.size()));
}

TEST(UIManagerTexts, KnowsEmojiByTheirSequences) {
    const std::pair<QString, bool> cases[] = {
        {"نام ساده 7#*", false},      {"name©", true},
        {Text({'7', 0x20E3}), true},  {Text({'#', 0xFE0F, 0x20E3}), true},
        {Text({'a', 0x20E3}), false}, {Text({0x1F1EE, 0x1F1F7}), true},
        {Text({0x1F1EE}), false},     {Text({0x1F1E6, 0x1F1E6}), false},
        {Text({0x1FAD6}), true},      {Text({0x1FAE0}), false},
    };
    for (const auto& [text, isEmoji] : cases)
        EXPECT_EQ(UIManager::checkEmoji(text), isEmoji) << text.toStdString();
}

TEST(UIManagerTexts, KnowsExactlyTheEmojiOfVersion13) {
    int singles = 0;
    for (char32_t point = 1; point < 0x20000; ++point)
        singles += !QChar::isSurrogate(point) && UIManager::checkEmoji(Text({point}));
    int flags = 0;
    for (char32_t first = 0x1F1E6; first <= 0x1F1FF; ++first)
        for (char32_t second = 0x1F1E6; second <= 0x1F1FF; ++second)
            flags += UIManager::checkEmoji(Text({first, second}));
    EXPECT_EQ(singles, 1329);
    EXPECT_EQ(flags, 258);
}

TEST(UIManagerTexts, RemovesWholeTagsOnly) {
    EXPECT_EQ(UIManager::RemoveTag("<b>two</b> <color=red>words</color> < 3"), "two words < 3");
}

TEST(UIManagerTexts, WritesDatesInThePersianCalendar) {
    const QDateTime time({2024, 3, 20}, {8, 5, 0});
    EXPECT_EQ(UIManager::PersianDate(time), "1403/01/01\t\t08:05:00");
    EXPECT_EQ(UIManager::PersianDate(time.toOffsetFromUtc(time.offsetFromUtc() - 12 * 3600)), "1403/01/01\t\t08:05:00")
        << "a server writes it in a zone of its own";
}

using UIManagerTest = SceneTest;

TEST_F(UIManagerTest, ReadsTheRegistrationFormAndSaysWhatIsWrong) {
    Load(R"(import Dravelin.Shell
        Item { UIManager {
            txtRegisterUsername: Text { text: "player" }
            txtRegisterPassword: Text { text: "long enough" }
            txtRegisterName: Text { text: "بازیکن تازه" }
            txtRegisterNumber: Text { text: "۹۱۲۳۴۵۶۷۸۹" }
            txtAge: Text { text: "۲۱" }
            txtRegisterMessage: Text { text: "an older message" }
        } })");
    UIManager& ui = *UIManager::instance;

    const auto form = ui.GetRegisterData();
    ASSERT_TRUE(form);
    EXPECT_EQ(form->Mobile, "9123456789");
    EXPECT_EQ(form->Age, 21);
    EXPECT_EQ(textOf(ui.txtRegisterMessage), "");

    setText(ui.txtRegisterName, "بازیکن 🙂");
    EXPECT_FALSE(ui.GetRegisterData());
    EXPECT_EQ(textOf(ui.txtRegisterMessage), "نام نمایشی شامل نویسهٔ غیرمجاز است.");

    for (const char* username : {"ali^77", "ali,77", "ali|77"}) {
        setText(ui.txtRegisterUsername, username);
        EXPECT_FALSE(ui.GetRegisterData()) << username;
        EXPECT_TRUE(textOf(ui.txtRegisterMessage).startsWith("این نام کاربری قابل استفاده نیست"));
    }
}

} // namespace
} // namespace Dravelin
