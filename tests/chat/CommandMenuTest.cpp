#include "chat/assistant/commands/UlmarChatCommandMenu.h"
#include "tests/support/SceneTest.h"

namespace Dravelin::Assistant {
namespace {

constexpr auto LongTitle = "دستوری با نامی که هرگز در یک دکمه جا نمی‌شود";

class CommandMenuTest : public SceneTest {
public:
    CommandMenuTest() {
        Load(R"(import Dravelin.Chat
            import Dravelin.Ui
            Item {
                anchors.fill: parent
                UlmarChatTheme { id: colours }
                CommandMenu { width: parent.width; theme: colours }
            })");
        menu = Find<UlmarChatCommandMenu>();
    }
    double WidthOf(const QString& title) {
        const QQuickItem* button = FindShown(title);
        while (!button->inherits("QQuickAbstractButton"))
            button = button->parentItem();
        return button->width();
    }

    UlmarChatCommandMenu* menu;
};

TEST_F(CommandMenuTest, OffersTheCommandsWhileTheyCanBeSent) {
    QStringList chosen;
    QObject::connect(menu, &UlmarChatCommandMenu::chosen, [&](const QString& command) { chosen += command; });
    menu->SetCommands({{"/a", "ا"}, {"/long", LongTitle}, {"/help", "راهنما"}});
    menu->SetStatus(true, true);
    EXPECT_FALSE(Shows("دستورات"));
    menu->Toggle();
    Picture("chat-commands");
    EXPECT_EQ(WidthOf("ا"), 140);
    EXPECT_EQ(WidthOf(LongTitle), 300);
    Click("راهنما");
    menu->SetStatus(true, false);
    Click("ا");
    EXPECT_EQ(chosen, QStringList("/help"));

    menu->SetStatus(false, false);
    EXPECT_TRUE(Shows("برای ارسال دستور، دوباره متصل شوید"));
    menu->SetCommands({});
    menu->SetStatus(true, true);
    EXPECT_TRUE(Shows("پس از اتصال، دستورات اینجا نمایش داده می‌شوند"));
    hide(menu->element());
    EXPECT_FALSE(menu->isOpen);
}

} // namespace
} // namespace Dravelin::Assistant
