#include "assistant/WebSocketChatClient.h"

#include "tests/assistant/ChatClientTest.h"
#include "tests/assistant/ScriptedService.h"

namespace Dravelin::Assistant {
namespace {

using testing::ElementsAre;

const QString NoConnection = "error: اتصال به سرویس برقرار نشد؛ لطفاً کمی بعد دوباره تلاش کنید.";
const QString Unreached = "disconnected: اتصال به سرویس برقرار نشد.";
const QString Left = "disconnected: اتصال توسط کلاینت قطع شد.";
const QString ServiceClosed = "disconnected: سرور اتصال را بست.";
const QString ReadingFailed = "ارتباط با سرویس قطع شد؛ لطفاً دوباره متصل شوید.";
const QString PingFailed = "بررسی اتصال ناموفق بود؛ لطفاً دوباره متصل شوید.";

class WebSocketChatClientTest : public ChatClientTest {
public:
    WebSocketChatClientTest() { Make(); }

    void Make() {
        client = std::make_unique<WebSocketChatClient>(Dispatch(),
                                                       WebSocketChatClient::Options{.allowInsecureLoopback = true});
        client->SetCredentials("بازیکن", "secret");
        Listen(*client);
    }

    /// Takes the client into a session and forgets what was told.
    void Enter(int rateLimitMessages = 5) {
        client->ConnectAsync({service.Address()});
        ASSERT_TRUE(service.Meet());
        service.Welcome(rateLimitMessages);
        service.Say(Answer("identified", service.Hear()));
        ASSERT_TRUE(WaitFor([&] { return client->IsSessionReady(); }));
        posted.RunUntilEmpty();
        told.clear();
    }
    /// What is told until the client is idle.
    QStringList ToldToTheEnd() {
        EXPECT_TRUE(WaitFor([&] { return !client->IsConnecting() && !client->IsSessionReady(); }));
        return Told();
    }
    /// Waits until what the service has said was handled.
    void Settle() {
        service.Say(Image("mark"));
        EXPECT_TRUE(WaitToHear("imagemark"));
    }

    Service service{*this};
    std::unique_ptr<WebSocketChatClient> client;
};

TEST_F(WebSocketChatClientTest, TheFirstToWelcomeThePlayerWinsAndAloneGetsTheToken) {
    Service silent(*this), broken(*this);
    const auto decided =
        client->ConnectAsync({silent.Address(), broken.Address(), service.Address(), silent.Address()});
    ASSERT_TRUE(silent.Meet() && broken.Meet() && service.Meet());
    broken.Say(Answer("welcome"));
    ASSERT_TRUE(WaitFor([&] { return broken.peer->state() == QAbstractSocket::UnconnectedState; }));
    EXPECT_TRUE(client->IsConnecting());
    service.Welcome();

    const WireMessage identify = service.Hear();
    EXPECT_EQ(identify.type, "identify");
    EXPECT_EQ(identify.username, "بازیکن");
    EXPECT_EQ(identify.token, "secret");
    ASSERT_TRUE(WaitFor([&] { return silent.peer->state() == QAbstractSocket::UnconnectedState; }));
    EXPECT_TRUE(silent.heard.isEmpty() && broken.heard.isEmpty());

    service.Say(Image("1"));
    service.Say(Image("2"));
    service.Say(Answer("identified", identify));
    EXPECT_TRUE(WaitFor([&] { return decided.IsDone(); }));
    EXPECT_TRUE(client->IsConnected() && !client->IsConnecting());
    EXPECT_THAT(Told(), ElementsAre("connected", "started: welcome", "welcome", "image1", "image2"));
    EXPECT_FALSE(Logged("secret"));
}

TEST_F(WebSocketChatClientTest, AFailedIdentificationFailsTheAttempt) {
    const std::function<void(const WireMessage&)> faults[] = {
        [&](const WireMessage&) { service.Say(Answer("identified")); },
        [&](const WireMessage& identify) {
            WireMessage foreign = Answer("identified", identify);
            foreign.sessionId = "another";
            service.Say(foreign);
        },
        [&](const WireMessage& identify) { service.Say(Answer("error", identify)); },
        [&](const WireMessage& identify) {
            for (int count = 0; count <= WebSocketChatClient::MostInitialImages; ++count)
                service.Say(Image(QString::number(count)));
            service.Say(Answer("identified", identify));
        },
        [&](const WireMessage&) { service.Say(Image("")); },
        [&](const WireMessage&) { service.peer->close(); },
        [&](const WireMessage&) { service.peer->close(QWebSocketProtocol::CloseCodeProtocolError, "Full.\nForged"); },
        [&](const WireMessage&) { Advance(Deadline::Seconds + 1, 0.25); },
    };
    for (const auto& fault : faults) {
        client->ConnectAsync({service.Address()});
        ASSERT_TRUE(service.Meet());
        service.Welcome();
        fault(service.Hear());
        EXPECT_THAT(ToldToTheEnd(), ElementsAre(NoConnection, Unreached));
        ASSERT_TRUE(WaitFor([&] { return service.peer->state() == QAbstractSocket::UnconnectedState; }));
    }
    EXPECT_TRUE(Logged("cannot be used: Full. Forged"));
}

TEST_F(WebSocketChatClientTest, AddressesAreCheckedBeforeAnythingIsOpened) {
    const QString invalid = "error: تنظیمات اتصال امن معتبر نیست.";
    QStringList nine;
    for (int port = 1; port <= 9; ++port)
        nine += QString("wss://127.0.0.1:%1").arg(port);
    const std::pair<QStringList, QString> cases[] = {
        {{}, "error: تنظیمات اتصال امن موجود نیست."},
        {{"wss://127.0.0.1:1", "ws://example.org/chat"}, invalid},
        {{"https://example.org/chat"}, invalid},
        {{"wss://user@example.org/chat"}, invalid},
        {{"wss://example.org/chat#a"}, invalid},
        {{"wss:///chat"}, invalid},
        {{""}, invalid},
        {nine, invalid},
        {nine.first(8) + nine.first(1), invalid},
    };
    for (const auto& [endpoints, expected] : cases) {
        EXPECT_TRUE(client->ConnectAsync(endpoints).IsDone());
        EXPECT_FALSE(client->IsConnecting());
        EXPECT_THAT(Told(), ElementsAre(expected)) << endpoints.join(' ').toStdString();
    }
    client->ConnectAsync(nine.first(8));
    EXPECT_THAT(ToldToTheEnd(), ElementsAre(NoConnection, Unreached));
}

TEST_F(WebSocketChatClientTest, WhatThePlayerEndsIsNotHeardOfAgain) {
    client->ConnectAsync({service.Address()});
    client->ConnectAsync({service.Address()});
    EXPECT_THAT(Told(), ElementsAre("error: اتصال برقرار است یا اتصال قبلی هنوز در حال برقراری است."));
    ASSERT_TRUE(service.Meet());
    client->DisconnectAsync();
    EXPECT_THAT(Told(), ElementsAre(Left));

    Enter();
    service.Say(Answer("error"));
    ASSERT_TRUE(WaitFor([&] { return posted.Size() == 1; }));
    client->DisconnectAsync();
    EXPECT_THAT(Told(), ElementsAre(Left)) << "what waited is dropped";

    Enter();
    client->DisconnectAsync();
    client->ConnectAsync({service.Address()});
    EXPECT_TRUE(Told().isEmpty()) << "of the last attempt";
    ASSERT_TRUE(service.Meet());

    client.reset();
    Make();
    Enter();
    service.Say(Answer("error"));
    ASSERT_TRUE(WaitFor([&] { return posted.Size() == 1; }));
    client.reset();
    EXPECT_TRUE(Told().isEmpty());
}

TEST_F(WebSocketChatClientTest, AMessageIsTickedOffBeforeItsAnswerAndALastAnswerIsNotLost) {
    Enter();
    const auto written = client->SendMessageAsync("سلام");
    const WireMessage message = service.Hear();
    EXPECT_EQ(message.text, "سلام");
    service.Say(Answer("reply", message));
    service.Say(Image("1"));
    service.peer->close();
    EXPECT_THAT(ToldToTheEnd(), ElementsAre("sent: message", "reply", "image1", ServiceClosed));
    EXPECT_TRUE(written.Result());

    const auto late = client->SendMessageAsync("سلام");
    EXPECT_THAT(Told(), ElementsAre("error: لطفاً تا برقراری اتصال و دریافت خوشامد صبر کنید."));
    EXPECT_FALSE(late.Result());
}

TEST_F(WebSocketChatClientTest, ABrokenMessageEndsTheSessionAfterWhatCameBefore) {
    const auto with = [](const QString& type, auto change) {
        WireMessage message = Answer(type);
        change(message);
        return message.ToUtf8();
    };
    const QByteArray cases[] = {
        "{",
        "[]",
        "null",
        "",
        "\"\\u0000\"",
        QByteArray(WireMessage::MaximumBytes + 1, ' '),
        Answer("welcome").ToUtf8(),
        Answer("identified").ToUtf8(),
        Answer("reply").ToUtf8(),
        with("pong", [](WireMessage& message) { message.sessionId = "another"; }),
        with("error", [](WireMessage& message) { message.sessionId = "another"; }),
        with("error", [](WireMessage& message) { message.version = 2; }),
        with("image", [](WireMessage& message) { message.imageUrl = "http://example.org"; }),
    };
    for (const QByteArray& json : cases) {
        Enter();
        service.Say({.version = 1, .type = "error"});
        service.peer->sendTextMessage(QString::fromUtf8(json));
        service.Say(Answer("error"));
        EXPECT_THAT(ToldToTheEnd(), ElementsAre("error", "error: " + ReadingFailed, "disconnected: " + ReadingFailed))
            << json.left(80).toStdString();
    }
    Enter();
    service.peer->sendBinaryMessage(Answer("error").ToUtf8());
    EXPECT_THAT(ToldToTheEnd(), ElementsAre("error: " + ReadingFailed, "disconnected: " + ReadingFailed));
}

TEST_F(WebSocketChatClientTest, TheClientKeepsTheServicesLimits) {
    const auto refusal = [&](const QString& text = "سلام") {
        client->SendMessageAsync(text);
        const QStringList heard = Told().filter("error: ");
        return heard.value(0).sliced(heard.isEmpty() ? 0 : 7);
    };
    const auto wait = [](int seconds) {
        return QString("تعداد پیام‌ها زیاد است؛ لطفاً %1 ثانیه صبر کنید.")
            .arg(seconds);
    };

    Enter();
    Advance(2.5);
    EXPECT_EQ(refusal(QString(21, u'a')), "طول پیام از سقف مجاز این سرور بیشتر است.");
    EXPECT_EQ(refusal(" "), "لطفاً متن پیام یا یک دستور را وارد کنید.");
    for (int count = 0; count < 4; ++count)
        EXPECT_EQ(refusal(), "");
    EXPECT_EQ(refusal(), wait(8)) << "the identification counts as well";
    Advance(7.5);
    EXPECT_EQ(refusal(), "");
    EXPECT_EQ(refusal(), wait(3));

    Advance(10);
    for (const auto& [announced, expected] : {std::pair(0, 1), {30, 30}, {5, 30}, {99999, 3600}}) {
        WireMessage limited = Answer("error");
        limited.code = "rate_limited";
        limited.retryAfterSeconds = announced;
        service.Say(limited);
        Settle();
        EXPECT_EQ(refusal(), wait(expected));
    }
}

TEST_F(WebSocketChatClientTest, ManyMessagesMayWaitForTheirAnswersAndNoMore) {
    Enter(1000);
    for (size_t count = 0; count < ChatClient::MostUnanswered; ++count)
        client->SendMessageAsync("سلام");
    const WireMessage first = service.Hear();
    Settle();
    told.clear();
    EXPECT_FALSE(
        Await([](auto outcome) -> Task<bool> { co_return co_await outcome; }(client->SendMessageAsync("سلام"))));
    EXPECT_THAT(
        Told(),
        ElementsAre(
            "error: پاسخ پیام‌های قبلی هنوز نرسیده است؛ کمی صبر کنید یا دوباره متصل شوید."));
    service.Say(Answer("reply", first));
    Settle();
    told.clear();
    client->SendMessageAsync("سلام");
    Settle();
    EXPECT_THAT(Told(), ElementsAre("sent: message"));
}

TEST_F(WebSocketChatClientTest, ASilentServiceIsFoundByThePing) {
    const auto limited = [](const WireMessage& ping) {
        WireMessage answer = Answer("error", ping);
        answer.code = "rate_limited";
        answer.retryAfterSeconds = 7;
        return answer;
    };
    Enter();
    Advance(29.5);
    Settle();
    EXPECT_TRUE(service.heard.isEmpty());
    Advance(1);
    service.Say(Answer("pong", service.Hear()));
    Settle();
    Advance(30.5);
    service.Say(limited(service.Hear()));
    Settle();
    Advance(6.5);
    Settle();
    EXPECT_TRUE(service.heard.isEmpty());
    Advance(1);
    EXPECT_EQ(service.Hear().type, "ping");
    EXPECT_THAT(Told(), ElementsAre("error")) << "pongs are not for the player";
    Advance(Deadline::Seconds + 1);
    EXPECT_THAT(Told(), ElementsAre("error: " + PingFailed, "disconnected: " + PingFailed));

    Enter();
    Advance(30.5);
    service.Say(Answer("error", service.Hear()));
    EXPECT_THAT(ToldToTheEnd(), ElementsAre("error", "error: " + PingFailed, "disconnected: " + PingFailed));
}

TEST_F(WebSocketChatClientTest, EveryStepMayBeTheLast) {
    for (int turn = 0; turn < 40; ++turn) {
        // Of its own, since a connection that was given up may still arrive.
        Service next(*this);
        Make();
        client->ConnectAsync({next.Address(), "ws://127.0.0.1:1"});
        if (turn % 4 == 0)
            continue;
        ASSERT_TRUE(next.Meet());
        next.Welcome();
        if (turn % 4 == 1)
            continue;
        next.Say(Answer("identified", next.Hear()));
        ASSERT_TRUE(WaitFor([&] { return client->IsSessionReady(); }));
        client->SendMessageAsync("سلام");
        if (turn % 4 == 2)
            client->DisconnectAsync();
    }
}

} // namespace
} // namespace Dravelin::Assistant
