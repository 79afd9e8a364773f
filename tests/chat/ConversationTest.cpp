#include "assistant/AssistantSettings.h"
#include "chat/assistant/UlmarChatView.h"
#include "core/Setting.h"
#include "tests/assistant/ScriptedService.h"
#include "tests/support/SceneTest.h"
#include "ui/floating/FloatingChatWindow.h"

#include <private/qquickwindow_p.h>

namespace Dravelin::Assistant {
namespace {

using testing::ElementsAre;

/// The window without its host, on a scripted service.
class Conversation : public SceneTest {
public:
    Conversation() {
        Setting<AssistantSettings>() = {.addresses = {service.Address()}, .allowInsecureLoopback = true};
        Load("Item { anchors.fill: parent }");
        MakeWindow();
    }
    ~Conversation() override { ResetSettings(); }

    void MakeWindow() {
        window = instantiate("Chat/assistant/DravelinUlmarWindow", stage->Scene(), {{"visible", false}});
        view = componentOf<UlmarChatView>(window);
        componentOf<FloatingChatWindow>(window)->Configure(stage->Scene(), "ulmar", 0.88, 0.78);
    }
    void Open() {
        show(window);
        view->Connect("player", "token");
        ASSERT_TRUE(service.Meet());
    }
    void Enter(int rateLimitMessages = 100) {
        Open();
        Begin(rateLimitMessages);
    }
    void Begin(int rateLimitMessages = 100) {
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
    QQuickItem* Scroll() const { return view->conversation->parentItem()->parentItem(); }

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

    Click("chatMenu");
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

TEST_F(Conversation, WhatIsWrongWithTheInputIsToldUnderIt) {
    Enter();
    const QString pair = QString::fromUcs4(U"\U0001F600");
    struct Case {
        QString text;
        QString hint;
        bool canSend;
    };
    const QString lone(QChar(0xd800));
    for (const Case& each : {Case{"", "", false},
                             {" \n", "", false},
                             {QString(449, 'a'), "", true},
                             {pair.repeated(450), "450 از ۵۰۰ کاراکتر", true},
                             {QString(500, 'a'), "500 از ۵۰۰ کاراکتر", true},
                             {QString(501, 'a'), "متن بیش از ۵۰۰ کاراکتر است؛ ارسال غیرفعال شد.", false},
                             {'a' + lone, "ورودی Unicode نامعتبر است؛ ارسال غیرفعال شد.", false}}) {
        setText(view->messageInput, each.text);
        EXPECT_EQ(view->inputHint, each.hint);
        EXPECT_EQ(view->canSendInput, each.canSend) << each.hint.toStdString();
    }
    setText(view->messageInput, QString(501, 'a'));
    Key(Qt::Key_Return);
    EXPECT_THAT(Rows(), ElementsAre("Ulmar: سلام", "خطا: متن پیام نباید بیشتر از ۵۰۰ کاراکتر باشد."));
    EXPECT_TRUE(service.heard.isEmpty());
}

TEST_F(Conversation, TheServicesPauseIsCountedDown) {
    Enter();
    const auto refuse = [&](int seconds) {
        WireMessage refusal = Answer("error");
        refusal.code = "rate_limited";
        refusal.retryAfterSeconds = seconds;
        service.Say(refusal);
    };
    refuse(3);
    ASSERT_TRUE(WaitFor([&] { return view->inputHint == "برای ارسال بعدی 3 ثانیه صبر کنید."; }));
    const auto count = Rows().size();
    refuse(0);
    ASSERT_TRUE(WaitFor([&] { return Rows().size() > count; }));
    Type("صبر");
    Key(Qt::Key_Return);
    Advance(1.1);
    EXPECT_EQ(view->inputHint, "برای ارسال بعدی 2 ثانیه صبر کنید.");
    EXPECT_FALSE(view->canSendInput);
    Advance(2);
    EXPECT_EQ(view->inputHint, "");
    Key(Qt::Key_Return);
    EXPECT_EQ(service.Hear().text, "صبر");
}

TEST_F(Conversation, APhonesReturnKeySendsAndAPastedTextKeepsItsLines) {
    phone->sdkLevel = 30;
    Open();
    Click("messageInput");
    Type("زود");
    Type("\n");
    Type("تر");
    EXPECT_EQ(textOf(view->messageInput), "زودتر");
    Begin();
    setText(view->messageInput, {});
    Type("یک\nدو");
    EXPECT_EQ(textOf(view->messageInput), "یک\nدو");
    Type("\n");
    EXPECT_EQ(service.Hear().text, "یک\nدو");
}

TEST_F(Conversation, WhatIsWrittenWhileATextIsOnItsWayStays) {
    Enter();
    Type("اول");
    Key(Qt::Key_Return);
    Type("، دوم");
    Key(Qt::Key_Return);
    ExpectRow("شما: اول …");
    EXPECT_EQ(textOf(view->messageInput), "اول، دوم");
    EXPECT_EQ(service.Hear().text, "اول");
    EXPECT_TRUE(service.heard.isEmpty());
}

TEST_F(Conversation, ABrokenMessageEndsTheLinkAndThePlayerIsTold) {
    const std::vector<std::function<void()>> faults{
        [&] { service.peer->sendTextMessage("{\"version\":1,"); },
        [&] { service.peer->sendTextMessage(QString(WireMessage::MaximumBytes + 1, ' ')); },
        [&] { service.peer->sendBinaryMessage(Answer("reply").ToUtf8()); },
        [&] {
            WireMessage foreign = Answer("reply");
            foreign.sessionId = "another";
            service.Say(foreign);
        }};
    for (const auto& fault : faults) {
        Enter();
        fault();
        ExpectRow("وضعیت: اتصال قطع شد. برای ادامه دوباره متصل شوید.");
        EXPECT_EQ(Rows().value(Rows().size() - 2), "خطا: ارتباط یا ارسال پیام ناموفق بود. دوباره تلاش کنید.");
    }
}

TEST_F(Conversation, GoesOnWhileItsWindowIsHidden) {
    Enter();
    Type("سلام");
    Key(Qt::Key_Return);
    hide(window);
    service.Say(Answer("reply", service.Hear()));
    ExpectRow("Ulmar: reply");
    EXPECT_FALSE(view->messageInput->hasActiveFocus());
    show(window);
    EXPECT_THAT(Rows(), ElementsAre("Ulmar: سلام", "شما: سلام ✓", "Ulmar: reply"));
    EXPECT_EQ(textOf(view->messageInput), "");

    Type("نیمه");
    Click("closeAssistant");
    EXPECT_FALSE(isShown(window));
    service.peer->close();
    ExpectRow("وضعیت: اتصال قطع شد. برای ادامه دوباره متصل شوید.");
    Enter();
    Type(" و نیمه");
    Key(Qt::Key_Return);
    EXPECT_EQ(service.Hear().text, "نیمه و نیمه");
    ExpectRow("شما: نیمه و نیمه …");
    EXPECT_EQ(Rows()[1], "شما: سلام ✓");
}

TEST_F(Conversation, MayEndAtAnyMomentOfASending) {
    for (int moment = 0; moment < 10; ++moment) {
        Enter();
        Type("سلام");
        Key(Qt::Key_Return);
        EXPECT_TRUE(WaitFor([left = moment]() mutable { return left-- == 0; }));
        // The client may tell in the same frame what became of the text.
        Timer end;
        end.Start(0, [&] { destroy(window); });
        EXPECT_TRUE(WaitFor([&] { return !end.IsRunning(); }));
        EXPECT_EQ(service.Hear().text, "سلام");
        EXPECT_TRUE(WaitFor([&] { return service.peer->state() == QAbstractSocket::UnconnectedState; }));
        MakeWindow();
    }
}

TEST_F(Conversation, DrawsNothingWhileItIsIdle) {
    Enter();
    Send("سلام");
    Picture("assistant-idle");
    const auto isDrawn = [&] { return !QQuickWindowPrivate::get(stage->Window())->dirtyItemList; };
    Advance(5);
    EXPECT_TRUE(isDrawn());
    Type("س");
    EXPECT_FALSE(isDrawn());
}

TEST_F(Conversation, KeepsSoManyRowsAndItsEndInSightUnlessThePlayerReadsBack) {
    view->maxVisibleMessages = 5;
    Enter();
    const auto say = [&](int from, int to) {
        for (int number = from; number <= to; ++number) {
            WireMessage reply = Answer("reply", {.requestId = "1"});
            reply.text = QString::number(number);
            service.Say(reply);
        }
        ExpectRow("Ulmar: " + QString::number(to));
        Frames();
    };
    say(1, 10);
    hide(window);
    say(11, 30);
    show(window);
    Frames();
    EXPECT_EQ(Rows().size(), 20);
    EXPECT_EQ(Rows()[0], "Ulmar: 11");
    EXPECT_TRUE(valueOf(Scroll(), "atYEnd").toBool());
    Find<FloatingChatWindow>()->ResizeBy({0, -300});
    Click("chatMenu");
    Frames();
    EXPECT_TRUE(valueOf(Scroll(), "atYEnd").toBool());

    Wheel(centreOf(Scroll()), 3);
    Advance(0.5);
    EXPECT_FALSE(valueOf(Scroll(), "atYEnd").toBool());
    Find<FloatingChatWindow>()->ResizeBy({0, 100});
    Frames();
    EXPECT_FALSE(valueOf(Scroll(), "atYEnd").toBool());
    say(31, 31);
    EXPECT_TRUE(valueOf(Scroll(), "atYEnd").toBool());

    // A fast wheel, whose last notches come wherever the rows are by then.
    for (int away = 300; away < 360; away += 2) {
        setValue(Scroll(), "contentY", valueOf(Scroll(), "contentY").toReal() - away);
        for (int notch = 0; notch < 6; ++notch)
            Wheel(centreOf(Scroll()), -1);
        Advance(0.5);
        Find<FloatingChatWindow>()->ResizeBy({0, -1});
        Frames();
        EXPECT_TRUE(valueOf(Scroll(), "atYEnd").toBool()) << away;
    }
}

} // namespace
} // namespace Dravelin::Assistant
