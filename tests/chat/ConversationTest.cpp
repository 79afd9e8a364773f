#include "assistant/AssistantSettings.h"
#include "chat/assistant/UlmarChatView.h"
#include "core/Setting.h"
#include "tests/assistant/ScriptedService.h"
#include "tests/support/SceneTest.h"
#include "ui/floating/FloatingChatWindow.h"

namespace Dravelin::Assistant {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The window without its host, on a scripted service.
class Conversation : public SceneTest {
public:
    Conversation() {
        Setting<AssistantSettings>() = {.addresses = {service.Address()}, .allowInsecureLoopback = true};
        QQuickItem* root =
            Load("import Dravelin.Chat\nItem { anchors.fill: parent; DravelinUlmarWindow { visible: false } }");
        window = root->childItems().first();
        view = Find<UlmarChatView>();
        Find<FloatingChatWindow>()->Configure(root, "ulmar", 0.88, 0.78);
    }
    ~Conversation() override { ResetSettings(); }

    void Open() {
        show(window);
        view->Connect("player", "token");
        ASSERT_TRUE(service.Meet());
    }
    void Enter(int rateLimitMessages = 100) {
        Open();
        service.Welcome(rateLimitMessages);
        service.Say(Answer("identified", service.Hear()));
        ASSERT_TRUE(WaitFor([&] { return view->connectionText == "متصل • آماده گفتگو"; }));
        ASSERT_TRUE(WaitFor([&] { return !Rows().isEmpty(); }));
    }
    /// Sends what is typed, and gives it as the service hears it.
    WireMessage Send(const QString& text) {
        Type(text);
        Key(Qt::Key_Return);
        const WireMessage heard = service.Hear();
        EXPECT_TRUE(WaitFor([&] { return textOf(view->messageInput).isEmpty(); }));
        return heard;
    }
    /// Each row as its sender and body, and a mark for what became of it.
    QStringList Rows() const {
        static const QStringList marks{"", " …", " ✓", " ✗", " ?"};
        QStringList rows;
        for (const UlmarChatMessageItem* row : componentsInChildren<UlmarChatMessageItem>(view->conversation))
            rows += row->sender + ": " + row->body + marks[row->delivery];
        return rows;
    }
    void ExpectRow(const QString& row) {
        EXPECT_TRUE(WaitFor([&] { return Rows().value(Rows().size() - 1) == row; })) << Rows().join('\n').toStdString();
    }
    bool IsAtEnd() const { return valueOf(componentInParentsOfRows(), "atYEnd").toBool(); }
    QQuickItem* componentInParentsOfRows() const { return view->conversation->parentItem()->parentItem(); }

    Service service{*this};
    QQuickItem* window = nullptr;
    UlmarChatView* view = nullptr;
};

TEST_F(Conversation, EachTextIsTickedOffByItsAnswer) {
    Enter();
    EXPECT_THAT(Rows(), ElementsAre("Ulmar: سلام"));
    const WireMessage hello = Send("درود");
    EXPECT_EQ(hello.text, "درود");
    const WireMessage no = Send("نه");
    EXPECT_THAT(Rows(), ElementsAre("Ulmar: سلام", "شما: درود …", "شما: نه …"));

    service.Say(Answer("error", no));
    ExpectRow("پیام سرویس: error");
    service.Say(Answer("reply", hello));
    ExpectRow("Ulmar: reply");
    EXPECT_EQ(Rows()[1], "شما: درود ✓");
    EXPECT_EQ(Rows()[2], "شما: نه ✗");

    Click("commandMenu");
    Click("راهنما");
    EXPECT_EQ(service.Hear().text, "/help");
    ExpectRow("شما: /help …");
    service.peer->close();
    ExpectRow("وضعیت: اتصال قطع شد. برای ادامه دوباره متصل شوید.");
    EXPECT_EQ(Rows()[5], "شما: /help ?");
    EXPECT_EQ(view->connectionText, "اتصال قطع شد");

    Picture("assistant-conversation");
    Type("نرسید");
    Key(Qt::Key_Return);
    EXPECT_EQ(textOf(view->messageInput), "نرسید");
}

} // namespace
} // namespace Dravelin::Assistant
