#include "tests/support/OnScreenKeyboard.h"
#include "tests/support/SceneTest.h"
#include "ui/Toast.h"
#include "ui/text/TextValueBinder.h"

namespace Dravelin {
namespace {

class KitTest : public SceneTest {
protected:
    void SetUp() override {
        root = Load(R"(import Dravelin.Ui
            import Dravelin.UiTests
            Item {
                property int backs: 0
                anchors.fill: parent
                Gallery { onBack: ++parent.backs }
                ToastView {}
            })");
    }

    QQuickItem* Named(const QString& name) { return findElement(root, name); }

    int CountOf(const QString& element, const char* signal, const Action& doing) {
        int count = 0;
        QObject owner;
        addHandler(Named(element), signal, &owner, [&] { ++count; });
        doing();
        return count;
    }

    QQuickItem* root = nullptr;
};

TEST_F(KitTest, Gallery) {
    Picture("kit-top");
    Click("choice");
    Picture("kit-drop-down");
    Key(Qt::Key_Escape);
    setValue(Named("pane"), "contentY", valueOf(Named("pane"), "contentHeight").toReal() - Named("pane")->height());
    Toast::Show("تنظیمات ذخیره شد.");
    Picture("kit-bottom");
    EXPECT_EQ(CountOf("faces", "retry", [&] { Click("تلاش دوباره"); }), 1);
}

TEST_F(KitTest, TabWalksAFormAndEnterSubmitsIt) {
    Fill("user", "sara");
    Key(Qt::Key_Tab);
    EXPECT_EQ(CountOf("password", "accepted", [&] { Key(Qt::Key_Return); }), 1);
    Key(Qt::Key_Tab);
    EXPECT_EQ(CountOf("enter", "clicked", [&] { Key(Qt::Key_Return); }), 1);
    EXPECT_EQ(textOf(Named("user")), "sara");
}

TEST_F(KitTest, EnterTogglesAsSpaceDoes) {
    root = Load(R"(import Dravelin.Ui
        Column {
            SwitchToggle { objectName: "switch" }
            TogglePair { objectName: "pair"; width: 600 }
        })");
    QQuickItem* pair = Named("pair");
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter}) {
        Named("switch")->forceActiveFocus();
        EXPECT_EQ(CountOf("switch", "toggled", [&] { Key(key); }), 1);
        for (const char* half : {"first", "second", "second"}) {
            valueOf(pair, half).value<QQuickItem*>()->forceActiveFocus();
            Key(key);
            EXPECT_EQ(valueOf(pair, "checked").toBool(), QString(half) == "first") << int(key);
        }
    }
    EXPECT_TRUE(valueOf(Named("switch"), "checked").toBool());
}

TEST_F(KitTest, ALabelHasTheSizeThatItIsGiven) {
    root = Load(R"(import Dravelin.Ui
        PlainLabel { size: 90; bold: true }
    )");
    EXPECT_EQ(valueOf(root, "font").value<QFont>().pixelSize(), 90);
}

TEST_F(KitTest, AFieldWritesAsALabelDoes) {
    root = Load(R"(import Dravelin.Ui
        Item {
            PlainLabel { objectName: "label"; text: "سلام Hello 42 😀 ❤️ 👍🏽" }
            InputField { objectName: "field"; width: 900; text: "سلام Hello 42 😀 ❤️ 👍🏽" }
        })");
    EXPECT_EQ(valueOf(Named("field"), "contentWidth"), valueOf(Named("label"), "contentWidth"));
}

TEST_F(KitTest, MarksWithoutEndAreDrawnOverNothingElse) {
    root = Load("import Dravelin.Ui; Item { PlainLabel { objectName: 'label'; y: 900 } }");
    QQuickItem* label = Named("label");
    const auto above = [&] {
        const QImage all = Picture("kit-marks");
        return all.copy(0, 0, all.width(), int(label->y()) * all.width() / 1080);
    };
    const QImage nothing = above();
    for (const char* marks : {"\u0302\u030D", "\u0302\u200C"}) {
        setText(label, "a" + QString(marks).repeated(150));
        EXPECT_TRUE(above() == nothing) << marks;
    }
    for (const char* word : {"لِلّٰهِ", "ที่นี้", "Ệ", "❤️‍🔥", "1️⃣"}) {
        setText(label, word);
        EXPECT_FALSE(valueOf(label, "clip").toBool()) << word << " has a little above its line";
    }
}

TEST_F(KitTest, WhatIsHiddenHearsNoKeys) {
    QQuickItem* button = Named("enter");
    button->forceActiveFocus();
    hide(root);
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return})
        EXPECT_EQ(CountOf("enter", "clicked", [&] { Key(key); }), 0);
    show(root);
    EXPECT_EQ(CountOf("enter", "clicked", [&] { Key(Qt::Key_Return); }), 1);
}

TEST_F(KitTest, AScreenReaderHearsWhatAnIconStandsFor) {
    root = Load(R"(import Dravelin.Ui
        Item {
            IconButton { id: back; iconName: "arrow_forward" }
            PlainLabel { objectName: "heard"; text: back.Accessible.name }
        })");
    EXPECT_EQ(textOf(Named("heard")), "بازگشت");
}

TEST_F(KitTest, APaneScrollsToWhatTabReaches) {
    Load(R"(import Dravelin.Ui
            Item { ScrollPane { width: 1080; height: 400
                Repeater { model: 6; InputField { objectName: "field" + index } } } })");
    Click("field0");
    for (int field = 1; field <= 5; ++field)
        Key(Qt::Key_Tab);
    EXPECT_EQ(boundsOf(FindShown("field5")).bottom(), 400);
    Key(Qt::Key_Tab);
    EXPECT_EQ(boundsOf(FindShown("field0")).top(), 0);
}

TEST_F(KitTest, TabLeavesALongDraftWhereItIsWritten) {
    root = Load(R"(import Dravelin.Ui
            Item { UlmarChatTheme { id: colours } ChatInput { width: 1080; canSend: true; theme: colours } })");
    Fill("messageInput", QString("سلام\n").repeated(20));
    const qreal place = boundsOf(Named("messageInput")).top();
    EXPECT_LT(place, -500);
    Key(Qt::Key_Tab);
    Key(Qt::Key_Backtab);
    EXPECT_TRUE(Named("messageInput")->hasActiveFocus());
    EXPECT_EQ(boundsOf(Named("messageInput")).top(), place);
}

TEST_F(KitTest, ABusyButtonTakesNoClick) {
    EXPECT_EQ(CountOf("busy", "clicked", [&] { Click("busy"); }), 0);
    setValue(Named("busy"), "busy", false);
    EXPECT_EQ(CountOf("busy", "clicked", [&] { Click("busy"); }), 1);
}

TEST_F(KitTest, AFingerLeavesNoHover) {
    hasTouchScreen = true;
    const QPointF middle = centreOf(Named("enter"));
    Drag(middle, middle + QPointF(3, 3), 2);
    EXPECT_FALSE(valueOf(Named("enter"), "hovered").toBool());
}

TEST_F(KitTest, ASwipeOverAPageTogglesNoSwitch) {
    root = Load("import Dravelin.Ui; Column { SwitchToggle { objectName: 'switch' } }");
    const QPointF middle = centreOf(Named("switch"));
    EXPECT_EQ(CountOf("switch", "toggled", [&] { Drag(middle, middle + QPointF(0, 400)); }), 0);
    EXPECT_EQ(CountOf("switch", "toggled", [&] { Click("switch"); }), 1);
}

TEST_F(KitTest, ARowForgetsAPressThatBeganOnItsFormerSubject) {
    QQuickItem* row = Load(R"(import Dravelin.Ui
        SocialRowButton {
            property int taps: 0
            property bool usable: true
            property var record: ({ id: 1 })
            width: 1080; height: 200; subject: record.id; enabled: usable; focusPolicy: Qt.StrongFocus
            onClicked: ++taps
        })");
    const auto taps = [&] { return valueOf(row, "taps").toInt(); };
    const QPointF place = centreOf(row);
    Click(place);
    EXPECT_EQ(taps(), 1);

    Press(place);
    setValue(row, "record", QVariantMap{{"id", 2}});
    Release();
    EXPECT_EQ(taps(), 1);
    Press(place);
    setValue(row, "record", QVariantMap{{"id", 2}, {"name", "سارا"}});
    Release();
    EXPECT_EQ(taps(), 2) << "it is still the same one";

    Press(place);
    setValue(row, "usable", false);
    setValue(row, "usable", true);
    Release();
    EXPECT_EQ(taps(), 2);
    Click(place);
    EXPECT_EQ(taps(), 3);
}

TEST_F(KitTest, APairAlwaysHasOneChoiceAndTellsOnlyThePlayersDoing) {
    QQuickItem* pair = Named("pair");
    EXPECT_EQ(CountOf("pair", "toggled", [&] { Click("روشن"); }), 0);
    EXPECT_TRUE(isChecked(pair));
    EXPECT_EQ(CountOf("pair", "toggled", [&] { Click("خاموش"); }), 1);
    EXPECT_FALSE(isChecked(pair));
    EXPECT_EQ(CountOf("pair", "toggled", [&] { setChecked(pair, true); }), 0);
    EXPECT_FALSE(isChecked(valueOf(pair, "second").value<QQuickItem*>()));
}

TEST_F(KitTest, TabsAndSlidersBeginAtTheRight) {
    const QRectF tabs = boundsOf(Named("tabs"));
    Click(QPointF(tabs.left() + 50, tabs.center().y()));
    EXPECT_EQ(valueOf(Named("tabs"), "currentIndex"), 2);

    const QRectF slider = boundsOf(Named("slider"));
    Click(QPointF(slider.left() + 5, slider.center().y()));
    EXPECT_EQ(numberOf(Named("slider")), 1);
}

TEST_F(KitTest, BackClosesAnOpenDropDownBeforeThePage) {
    Click("choice");
    Click("بازپرس");
    EXPECT_EQ(valueOf(Named("choice"), "currentIndex"), 2);

    Click("choice");
    Key(Qt::Key_Escape);
    EXPECT_FALSE(FindShown("مذاکره"));
    EXPECT_EQ(valueOf(root, "backs"), 0);
    Key(Qt::Key_Escape);
    EXPECT_EQ(valueOf(root, "backs"), 1);
}

TEST_F(KitTest, ANewNoticeTakesTheOldOnesPlaceForItsOwnTime) {
    Toast::Instance->ShowToast("نخست", 3, true);
    EXPECT_EQ(CountOf("enter", "clicked", [&] { Click("enter"); }), 0);
    Advance(2);
    Toast::Instance->ShowToast("دوم", 3, false);
    EXPECT_EQ(CountOf("enter", "clicked", [&] { Click("enter"); }), 1);
    EXPECT_EQ(textOf(FindShown("toast")), "دوم");
    Advance(2.9);
    EXPECT_TRUE(FindShown("toast"));
    Advance(0.2);
    EXPECT_FALSE(FindShown("toast"));
}

TEST_F(KitTest, ALongNoticeCanBeReadWhileOneTypesAtTheFootOfAPage) {
    root = Load(R"(import Dravelin.Ui
        Item {
            anchors.fill: parent
            InputField { objectName: "field"; anchors.bottom: parent.bottom; width: parent.width }
            ToastView {}
        })");
    OnScreenKeyboard keyboard;
    Click("field");
    Toast::Show(QString("ذخیرهٔ تنظیمات نمایش انجام نشد. ").repeated(20));
    Advance(0.3);
    const QQuickItem* bubble = FindShown("toast")->parentItem();
    const QRectF place = bubble->mapRectToScene(bubble->boundingRect());
    EXPECT_GT(place.top(), 0);
    EXPECT_LT(place.bottom(), Named("field")->mapToScene({}).y());
}

TEST_F(KitTest, ANoticeAtTheEndOfTheSceneIsLeftOut) {
    destroy(Toast::Instance->panel);
    Toast::Show("ارتباط برقرار نشد.");
    EXPECT_EQ(LogLines(), QStringList());
}

TEST_F(KitTest, LocalisedTextsAreBoundAndMissingOnesAreEmpty) {
    QQuickItem* label = Load(R"(import Dravelin.Ui
        PlainLabel { TextValueBinder { topic: TextValues.UserType; idString: 3 } })");
    EXPECT_EQ(textOf(label), "ناظر ارشد");
    EXPECT_EQ(TextValueBinder::GetTextValue(TopicLanguage::UserType, 6), "");
    EXPECT_EQ(TextValueBinder::GetTextValue(TopicLanguage::UserType, -1), "");
    EXPECT_EQ(TextValueBinder::GetTextValue(TopicLanguage(99), 0), "");
}

} // namespace
} // namespace Dravelin
