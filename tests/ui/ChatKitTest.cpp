#include "core/storage/Preferences.h"
#include "tests/support/SceneTest.h"
#include "ui/chat/UlmarChatTheme.h"

namespace Dravelin {
namespace {

class ChatKitTest : public SceneTest {
protected:
    UlmarChatTheme* Open(const QString& settings = {}) {
        Load("import Dravelin.Ui\nItem { UlmarChatTheme { " + settings + " } }");
        return Find<UlmarChatTheme>();
    }
};

TEST_F(ChatKitTest, Gallery) {
    Load("import Dravelin.UiTests\nChatGallery {}");
    Picture("chat-kit");
}

TEST_F(ChatKitTest, AHiddenInputSendsNothing) {
    QQuickItem* root = Load(R"(import Dravelin.Ui
        Item {
            property int messages
            UlmarChatTheme { id: theme }
            ChatInput { theme: theme; width: 900; onSent: ++messages }
        })");
    Click("messageInput");
    Key(Qt::Key_Return);
    hide(root->childItems().last());
    Key(Qt::Key_Return);
    EXPECT_EQ(valueOf(root, "messages"), 1);
}

TEST_F(ChatKitTest, AWindowFollowsThePaletteThatIsChosenInAnother) {
    QQuickItem* root = Load("import Dravelin.Ui\nItem { Item { UlmarChatTheme {} } Item { UlmarChatTheme {} } }");
    Find<UlmarChatTheme>()->Toggle();
    for (QQuickItem* window : root->childItems())
        EXPECT_FALSE(componentOf<UlmarChatTheme>(window)->IsDark());
}

TEST_F(ChatKitTest, TheChosenPaletteIsRemembered) {
    UlmarChatTheme* theme = Open();
    EXPECT_EQ(theme->text(), QColor("#E8F0F5"));
    theme->Toggle();
    EXPECT_EQ(theme->text(), QColor("#213547"));

    Restart();
    EXPECT_FALSE(Open()->IsDark());
    EXPECT_TRUE(Open("rememberSelection: false")->IsDark());
    Find<UlmarChatTheme>()->Toggle();
    EXPECT_FALSE(Open()->IsDark());
    Find<UlmarChatTheme>()->Toggle();
    EXPECT_TRUE(Open("mode: UlmarChatTheme.Light")->IsDark());

    Preferences::Device().Set("UlmarChat.Appearance.Theme", 7, Preferences::Plain);
    EXPECT_FALSE(Open()->IsDark());
}

TEST_F(ChatKitTest, ABubbleIsAsWideAsItsTextWithinBounds) {
    struct Case {
        qreal row, text;
        bool isWide, outgoing;
        qreal x, width;
    };
    for (const auto& [row, text, isWide, outgoing, x, width] : std::initializer_list<Case>{
             {1020, 5, false, false, 10, 240},
             {1020, 300, false, false, 10, 346},
             {1020, 300, false, true, 664, 346},
             {1020, 5000, false, false, 10, 820},
             {1020, 5, true, true, 190, 820},
             {220, 5, false, false, 10, 164},
             {100, 5000, false, true, -70, 160},
         }) {
        QQuickItem* root = Load(QString(R"(import Dravelin.Ui
            Item {
                UlmarChatTheme { id: theme }
                UlmarChatBubbleLayout {
                    theme: theme; padding: 10; width: %1; bodyWidth: %2; isWide: %3; outgoing: %4
                }
            })")
                                    .arg(row)
                                    .arg(text)
                                    .arg(isWide ? "true" : "false", outgoing ? "true" : "false"));
        const QQuickItem* bubble = root->childItems().at(0)->childItems().at(0);
        EXPECT_EQ(QRectF(x, bubble->y(), width, 68), boundsOf(bubble)) << row << ' ' << text;
    }
}

} // namespace
} // namespace Dravelin
