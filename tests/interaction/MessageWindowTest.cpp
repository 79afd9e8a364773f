#include "interaction/feedback/InteractionMessageView.h"
#include "tests/support/SceneTest.h"

#include <QRandomGenerator>

namespace Dravelin::NewScenariosClient {
namespace {

class MessageWindow : public SceneTest {
protected:
    MessageWindow() {
        owner = Load(R"(import Dravelin.Interaction
            import Dravelin.Ui
            Rectangle {
                anchors.fill: parent
                color: Theme.page
                MainButton { objectName: "behind"; anchors.centerIn: parent; text: "پشت پنجره" }
                MessageWindow {}
                MessageWindow { iconName: "policy"; tint: Theme.gem }
            })");
        const auto views = componentsInChildren<InteractionMessageView>(owner);
        first = views[0];
        second = views[1];
    }

    QRectF Window() { return boundsOf(FindShown("closeMessageWindow")->parentItem()); }

    QQuickItem* owner = nullptr;
    InteractionMessageView* first = nullptr;
    InteractionMessageView* second = nullptr;
};

TEST_F(MessageWindow, IsAsLargeAsItsTextWithinTheScreen) {
    struct Case {
        QString picture;
        QString header;
        QString body;
        bool scrolls;
    };
    const QString sentence = "شب گذشته هیچ بازیکنی از بازی خارج نشد و شهر با <b>آرامش</b> بیدار شد. ";
    const Case cases[] = {
        {"short", "", "روز آغاز شد", false},
        {"titled", "نتیجه استعلام", "دو نفر از تیم دراز خارج شده‌اند.", false},
        {"body-alone", "", sentence.repeated(6), false},
        {"long", sentence.repeated(7), sentence.repeated(100), true},
        {"wide", "", QString(4000, 'W'), true},
        {"latin-names", "شلیک", "Ali به Sara شلیک کرد!", false},
    };
    for (const Case& message : cases) {
        SCOPED_TRACE(message.picture.toStdString());
        first->Show(message.header, message.body, 0);
        Picture("message-" + message.picture);
        const QRectF window = Window();
        EXPECT_TRUE(boundsOf(owner).contains(window));
        EXPECT_LE(window.height(), 0.77 * owner->height());
        const QQuickItem* body = FindShown("messageBody");
        ASSERT_TRUE(body);
        const QQuickItem* view = body->parentItem()->parentItem();
        EXPECT_EQ(body->height() > view->height() + 1, message.scrolls);
        EXPECT_GE(view->height(), 36);
        EXPECT_EQ(FindShown("messageHeader") != nullptr, !message.header.isEmpty());
    }
}

TEST_F(MessageWindow, FindsItsWidthInOneStep) {
    // One that takes several warns of a binding loop.
    const QStringList words{"شب", "نفر", "خبر", "استعلام", "رفت", "بازیکن", "Ali", "از", "شهر", "<b>نتیجه</b>", "3"};
    QRandomGenerator random(5);
    const auto text = [&](int most) {
        QString sentence;
        for (int left = random.bounded(1, most); left > 0; --left)
            sentence += words[random.bounded(words.size())] + ' ';
        return sentence;
    };
    for (int count = 0; count < 100; ++count) {
        first->Show(text(9), text(15), 0);
        Frames();
    }
}

TEST_F(MessageWindow, StaysForItsTimeOrUntilItIsClosed) {
    first->Show("", "یک", 3000);
    Advance(2.9);
    EXPECT_TRUE(first->Visible());
    first->Show("", "دو", 3000);
    Advance(2.9);
    EXPECT_TRUE(first->Visible());
    Advance(0.2);
    EXPECT_FALSE(first->Visible());

    first->Show("", "سه", 0);
    Advance(3600);
    EXPECT_TRUE(first->Visible());
    second->Show("", "چهار", 0);
    Click("closeMessageWindow");
    EXPECT_FALSE(second->Visible());
    EXPECT_TRUE(first->Visible());
    Key(Qt::Key_Escape);
    EXPECT_FALSE(first->Visible());
}

TEST_F(MessageWindow, GoesWithItsOwnersScreen) {
    first->Show("", "یک", 0);
    hide(owner);
    second->Show("", "دو", 0);
    show(owner);
    Frames();
    EXPECT_FALSE(first->Visible());
    EXPECT_FALSE(second->Visible());
}

} // namespace
} // namespace Dravelin::NewScenariosClient
