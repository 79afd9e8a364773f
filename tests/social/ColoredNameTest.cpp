#include "social/profile/names/ColoredName.h"
#include "localserver/accounts/AccountStore.h"
#include "tests/support/walk/ClientWalk.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ColoredNames, AreBuiltByTheRules) {
    const QString gold = ColoredName::Palette[1];
    const auto build = [&](const QString& text) { return ColoredName::Build({{text, gold}}); };
    EXPECT_EQ(ColoredName::Build({{"نام", "FFFFFF"}, {"رنگی", gold}}).value,
              "<color=#FFFFFF>نام</color><color=#F7D154>رنگی</color>");

    const QString wrongText = "متن دارای نویسهٔ غیرمجاز است.";
    const std::pair<QString, QString> cases[] = {
        {" two words ", ""},
        {"fox \U0001F98A", ""},
        {QString(97, u'a'), ""},
        {QString(98, u'a'), "نام همراه کد رنگ نباید بیشتر از ۱۲۰ نویسه باشد."},
        {" \t", "متن هر بخش را وارد کنید."},
        {"a!", wrongText},
        {"a\tb", wrongText},
        {QString("a") + QChar(0x85), wrongText},
        {QString("a") + QChar(0xD83E), "متن معتبر نیست."},
        {QString("a") + QChar(0xDD8A) + "b", "متن معتبر نیست."},
    };
    for (const auto& [text, error] : cases)
        EXPECT_EQ(build(text).error, error) << text.toStdString();
    EXPECT_EQ(build(QString(98, u'a')).value.size(), 121);
    EXPECT_EQ(ColoredName::Build({{"a", "f7d154"}}).error, "رنگ معتبر انتخاب کنید.");
    EXPECT_EQ(ColoredName::Build({}).error, "حداقل یک بخش اضافه کنید.");
}

TEST(ColoredNames, AreReadBackOrBecomeOneWhitePart) {
    EXPECT_THAT(ColoredName::Parse("<color=#f7d154>a</color><color=#FFFFFF>b</color>"),
                ElementsAre(NameSegment{"a", "F7D154"}, NameSegment{"b", "FFFFFF"}));
    for (const char* name : {"ab", "<b><size=9>ab</size></b>", "<color=#123456>ab</color>", "a<color=#FFFFFF>b</color>",
                             "<color=#FFFFFF>a</color>b"})
        EXPECT_THAT(ColoredName::Parse(name), ElementsAre(NameSegment{"ab", "FFFFFF"})) << name;
    EXPECT_THAT(ColoredName::Parse("<b></b>"), IsEmpty());
}

TEST_F(ClientWalk, AColouredNameIsPutTogetherAndTaken) {
    LaunchToMainPage();
    Tap("profile");
    Tap("changeName");
    Fill("newName", "Sara");
    Click("colourName");
    EXPECT_TRUE(Shows("27 از ۱۲۰ نویسه"));
    Look("name-parts");

    Click("addNamePart");
    EXPECT_FALSE(FindShown("applyColoredName"));
    Fill("namePartText", " ");
    Click("saveNamePart");
    EXPECT_TRUE(Shows("متن هر بخش را وارد کنید."));
    Fill("namePartText", " نیلوفر");
    Click("colourF28CC4");
    Look("name-part");
    Click("saveNamePart");
    Click("namePart0");
    Click("colour80B7FF");
    Click("saveNamePart");
    Click("applyColoredName");
    EXPECT_FALSE(FindShown("applyColoredName"));

    const QString name = "<color=#80B7FF>Sara</color><color=#F28CC4> نیلوفر</color>";
    EXPECT_EQ(textOf(FindShown("newName")), name);
    Click("colourName");
    Click("namePart1");
    Click("deleteNamePart");
    Key(Qt::Key_Escape);
    EXPECT_EQ(textOf(FindShown("newName")), name);
    Click("saveName");
    Expect("the new name", [&] { return ServerAccount().profile.DisplayName == name; });
    Look("name-coloured");
}

} // namespace
} // namespace Dravelin
