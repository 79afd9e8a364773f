#include "kept/assistant/TcpChatClient.h"

#include "tests/assistant/ChatClientTest.h"

#include <QTcpServer>
#include <QTcpSocket>

namespace Dravelin::Assistant {
namespace {

using testing::ElementsAre;

const QString Reading = "ارتباط با سرور ناموفق بود: ";

QByteArray Say(const WireMessage& message) {
    return ChatFrames::ToFrame(message.ToUtf8());
}

const QByteArray Welcome = Say({.version = 1,
                                .type = "welcome",
                                .sessionId = "session",
                                .commands = {{"/help", "راهنما"}},
                                .maxMessageCharacters = 20,
                                .rateLimitMessages = 5,
                                .rateLimitWindowSeconds = 10,
                                .heartbeatSeconds = 60});
const QByteArray Mark = Say({.version = 1, .type = "error"});

class TcpChatClientTest : public ChatClientTest {
public:
    TcpChatClientTest() {
        EXPECT_TRUE(server.listen(QHostAddress::LocalHost));
        Listen(client);
    }

    void Connect() {
        client.ConnectAsync("127.0.0.1", server.serverPort());
        ASSERT_TRUE(WaitFor([&] { return server.hasPendingConnections() && client.IsConnected(); }));
        peer.reset(server.nextPendingConnection());
        EXPECT_THAT(Told(), ElementsAre("connected"));
        EXPECT_FALSE(client.IsSessionReady());
    }
    void Enter() {
        Connect();
        peer->write(Welcome);
        ASSERT_TRUE(WaitFor([&] { return client.IsSessionReady(); }));
        EXPECT_THAT(Told(), ElementsAre("started: welcome", "welcome"));
    }
    void ExpectFailure(const QString& text) {
        EXPECT_TRUE(WaitFor([&] { return !client.IsConnected(); }));
        EXPECT_THAT(Told(), ElementsAre("error: " + text, "disconnected: " + text));
    }

    QTcpServer server;
    std::unique_ptr<QTcpSocket> peer;
    TcpChatClient client{Dispatch()};
};

TEST_F(TcpChatClientTest, MessagesPassWhereverAReadEnds) {
    Enter();
    for (qsizetype split = 1; split < Mark.size(); split += 7) {
        peer->write(Mark + Mark.first(split));
        ASSERT_TRUE(WaitToHear("error"));
        peer->write(Mark.sliced(split));
        ASSERT_TRUE(WaitToHear("error"));
    }
    client.SendMessageAsync("سلام");
    ChatFrames frames;
    std::optional<QByteArray> json;
    ASSERT_TRUE(WaitFor([&] {
        frames.Add(peer->readAll());
        return (json = frames.Take()).has_value();
    }));
    const WireMessage message = WireMessage::FromUtf8(*json);
    EXPECT_EQ(message.text, "سلام");
    peer->write(Say({.version = 1, .type = "reply", .requestId = message.requestId, .sessionId = "session"}));
    peer->disconnectFromHost();
    ASSERT_TRUE(WaitFor([&] { return !client.IsConnected(); }));
    EXPECT_THAT(Told(), ElementsAre("sent: message", "reply", "disconnected: سرور اتصال را بست."));
}

TEST_F(TcpChatClientTest, ABrokenFrameOrMessageNamesItsFault) {
    const std::pair<QByteArray, QString> cases[] = {
        {QByteArray(4, 0), "اندازه بسته معتبر نیست."},
        {QByteArray("\x00\x00\x40\x01", 4), "اندازه بسته معتبر نیست."},
        {Welcome, "اطلاعات شروع سشن معتبر نیست."},
        {Say({.version = 1, .type = "image", .sessionId = "session"}), "نوع پیام سرور ناشناخته است."},
        {Say({.version = 2, .type = "welcome"}), "نسخه یا قالب پیام سرور معتبر نیست."},
        {Say({.version = 1, .type = "pong"}), "پیام متعلق به سشن جاری نیست."},
        {Say({.version = 1, .type = "error", .sessionId = "another"}), "خطا متعلق به سشن جاری نیست."},
        {Say({.version = 1, .type = "reply", .sessionId = "session"}), "شناسه پاسخ معتبر نیست."},
    };
    for (const auto& [bytes, expected] : cases) {
        Enter();
        peer->write(bytes + Mark);
        ExpectFailure(Reading + expected);
    }
    Enter();
    peer->write(Mark.first(9));
    peer->disconnectFromHost();
    ExpectFailure(Reading + "بسته ناقص دریافت شد.");
}

TEST_F(TcpChatClientTest, EverySilenceHasItsLimit) {
    Connect();
    Advance(14.5);
    EXPECT_TRUE(client.IsConnected());
    Advance(1);
    ExpectFailure(Reading + "مهلت ارتباط تمام شد.");

    Enter();
    for (int part = 0; part < 3; ++part) {
        peer->write(Mark.sliced(part, 1));
        peer->flush();
        Advance(4);
    }
    peer->write(Mark.sliced(3) + Mark.first(5));
    ASSERT_TRUE(WaitToHear("error"));
    Advance(14.5);
    peer->write(Mark.sliced(5, 5));
    ASSERT_TRUE(WaitFor([&] { return peer->bytesToWrite() == 0; }));
    Advance(1);
    ExpectFailure(Reading + "مهلت دریافت بسته تمام شد.");
}

TEST_F(TcpChatClientTest, AnAddressThatLeadsNowhereIsTold) {
    for (const auto& [host, port] : {std::pair("127.0.0.1", 0), {"127.0.0.1", 65536}, {" ", 80}}) {
        client.ConnectAsync(host, port);
        EXPECT_THAT(Told(), ElementsAre("error: آدرس یا پورت سرور معتبر نیست."));
    }
    const int port = server.serverPort();
    server.close();
    client.ConnectAsync("127.0.0.1", port);
    ASSERT_TRUE(WaitFor([&] { return posted.Size() == 2; }));
    EXPECT_TRUE(Told().value(0).startsWith("error: اتصال به سرور برقرار نشد: "));
}

} // namespace
} // namespace Dravelin::Assistant
