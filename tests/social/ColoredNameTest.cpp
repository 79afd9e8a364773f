#include "social/profile/names/ColoredName.h"
#include "localserver/rooms/Room.h"
#include "table/cards/GameItem.h"
#include "table/cards/SeatCards.h"
#include "tests/support/walk/GameClient.h"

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
    QQuickItem* field = FindShown("newName");
    setValue(field, "maximumLength", 50);
    Click("applyColoredName");
    EXPECT_TRUE(Shows("ظرفیت کادر تغییر نام"));
    EXPECT_EQ(textOf(field), "Sara");
    setValue(field, "maximumLength", 120);
    Click("namePart0");
    Click("saveNamePart");
    Click("applyColoredName");
    EXPECT_FALSE(FindShown("applyColoredName"));

    const QString name = "<color=#80B7FF>Sara</color><color=#F28CC4> نیلوفر</color>";
    EXPECT_EQ(textOf(FindShown("newName")), name);
    EXPECT_TRUE(FindShown("colouredName"));
    Look("name-field");
    Click("colourName");
    Click("namePart1");
    // Back from the part to the name, and from there to the field.
    Key(Qt::Key_Escape);
    Click("namePart1");
    Click("deleteNamePart");
    Key(Qt::Key_Escape);
    EXPECT_EQ(textOf(FindShown("newName")), name);
    Click("saveName");
    Expect("the new name", [&] { return ServerAccount().profile.DisplayName == name; });
    Look("name-coloured");
}

/// The texts in sight that show a name's tags instead of its colours.
QStringList TagsInSight(const QQuickItem* element) {
    QStringList texts;
    if (element->inherits("QQuickText") && textOf(element).contains("<color"))
        texts.append(textOf(element));
    for (const QQuickItem* child : element->childItems()) {
        if (child->isVisible())
            texts += TagsInSight(child);
    }
    return texts;
}

TEST_F(GameClient, AColouredNameIsShownWithoutItsTagsEverywhere) {
    const QString name = "<color=#F7D154>شب</color><color=#80B7FF> Owl</color>";
    ServerAccount().profile.DisplayName = name;
    const auto look = [&](const QString& picture) {
        Look("names-" + picture);
        EXPECT_THAT(TagsInSight(stage->DesignArea()), IsEmpty()) << picture.toStdString();
    };
    LaunchToMainPage();
    look("main");
    for (const char* page : {"profile", "shop", "leaderboard"}) {
        Tap(page);
        Advance(1);
        look(page);
        Tap("back");
        ReachMainPage();
    }

    driver.Use(OpenRoom({.record = {.name = "میز خودمان",
                                    .MaxUser = 10,
                                    .CreatorUsername = ServerAccount().profile.Username,
                                    .CreatorDisplayname = name}}));
    driver.Room().SeatSimulated({.Username = "guest #1", .DisplayName = name});
    for (int count = 0; count < 8; ++count)
        driver.Room().SeatSimulated();
    OpenRoomList();
    look("rooms");
    Click("userSearch");
    Fill("searchUsername", ServerAccount().profile.Username);
    Click("searchUser");
    Reach("foundByUsername");
    look("search");
    Key(Qt::Key_Escape);
    Tap(Button("connectRoom", driver.Room()));
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    PassNotice();
    look("lobby");
    Click(SeatCards::CardOf(0)->element());
    look("member");
    Key(Qt::Key_Escape);
    driver.Push("stm^0^سلام");
    Click("openChat");
    look("chat");
    Key(Qt::Key_Escape);

    Tap("startGame");
    Tap("yes");
    Reach("btnCardSelectRole3");
    PickRole();
    WatchUntil("the first turn", [] { return Board().SelectdPlayer == 0; });
    look("turn");
    PlayToResults();
    look("results");
}

} // namespace
} // namespace Dravelin
