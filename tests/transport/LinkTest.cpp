#include "transport/link/Link.h"

#include "protocol/messages/ZFrame.h"
#include "tests/support/core/CoreTest.h"

#include <QTcpServer>
#include <QTcpSocket>

namespace Dravelin {
namespace {

using testing::Each;
using testing::ElementsAre;

class PlainLink : public Link {
public:
    /// Its address is padded, as lists of servers may have it.
    explicit PlainLink(int port) : Link("Test", "127.0.0.1 ", port, nullptr) { Open(); }

    using Link::Accept;
    using Link::Close;
    using Link::Transmit;

    std::function<void(const QString&)> handle = [](const QString&) {};
    QStringList told;

protected:
    void OnConnected() override { told += "connected"; }
    void OnMessage(QStringView message) override {
        told += message.toString();
        handle(message.toString());
    }
    void OnDropped(bool wasAccepted) override { told += wasAccepted ? "dropped" : "dropped before its login"; }
    void OnUnreachable() override { told += "unreachable"; }
};

class LinkTest : public CoreTest {
public:
    LinkTest() { EXPECT_TRUE(server.listen(QHostAddress::LocalHost)); }

    /// The server's end of the next connection.
    QTcpSocket* Meet() {
        EXPECT_TRUE(RunUntil([&] { return server.hasPendingConnections(); }));
        return server.nextPendingConnection();
    }
    /// Meets the link and lets it in.
    QTcpSocket* Admit(PlainLink& link) {
        QTcpSocket* peer = Meet();
        EXPECT_TRUE(WaitFor([&] { return link.isConnected; }));
        link.Accept();
        link.told.clear();
        return peer;
    }
    static void Say(QTcpSocket* peer, const QByteArray& bytes) {
        peer->write(bytes);
        peer->flush();
    }
    [[nodiscard]] bool WaitToHear(const PlainLink& link, const QString& last) {
        return WaitFor([&] { return link.told.contains(last); });
    }

    QTcpServer server;
};

TEST_F(LinkTest, MessagesArriveWholeWhereverAReadEnds) {
    PlainLink link(server.serverPort());
    QTcpSocket* peer = Admit(link);
    const QByteArray damaged("\x02\0\0\0\xff\xff", 6);
    const QByteArray bytes = ZFrame::ToFrame(u"سلام 🙂") + damaged + ZFrame::ToFrame(u"") + ZFrame::ToFrame(u"end");
    for (qsizetype split = 0; split <= bytes.size(); ++split) {
        // Once the mark is heard, what was sent with it has been read.
        Say(peer, ZFrame::ToFrame(u"mark") + bytes.first(split));
        ASSERT_TRUE(WaitToHear(link, "mark"));
        Say(peer, bytes.sliced(split));
        ASSERT_TRUE(WaitToHear(link, "end"));
        ASSERT_THAT(std::exchange(link.told, {}), ElementsAre("mark", "سلام 🙂", "", "", "end")) << split;
    }
}

TEST_F(LinkTest, ACutLinkHearsTheLastWordsAndComesBackAfterASecond) {
    PlainLink link(server.serverPort());
    QTcpSocket* peer = Admit(link);
    for (const bool isAccepted : {true, false}) {
        Say(peer, ZFrame::ToFrame(u"last words") + ZFrame::ToFrame(u"half").first(6));
        peer->close();
        ASSERT_TRUE(WaitFor([&] { return !link.isConnected; }));
        EXPECT_THAT(link.told, ElementsAre("last words", isAccepted ? "dropped" : "dropped before its login"));

        const double dropped = Time::Real();
        peer = Meet();
        const double spread = isAccepted ? 0 : Link::LongestSpreadSeconds;
        EXPECT_NEAR(Time::Real() - dropped, Link::ReconnectSeconds + spread / 2, 0.05 + spread / 2);
        ASSERT_TRUE(WaitFor([&] { return link.isConnected; }));
        link.told.clear();
    }
    link.Accept();
    Say(peer, ZFrame::ToFrame(u"whole"));
    EXPECT_TRUE(WaitToHear(link, "whole"));
}

TEST_F(LinkTest, AttemptsInVainAreSpreadOut) {
    QList<double> arrivals;
    QObject::connect(&server, &QTcpServer::newConnection, [&] {
        while (QTcpSocket* peer = server.nextPendingConnection()) {
            arrivals += Time::Real();
            peer->close();
        }
    });
    std::list<PlainLink> links;
    while (links.size() < 20)
        links.emplace_back(server.serverPort());
    ASSERT_TRUE(RunUntil([&] { return arrivals.size() >= 40; }));
    EXPECT_GT(arrivals[39] - arrivals[20], Link::LongestSpreadSeconds / 2);
}

TEST_F(LinkTest, ALinkThatComesBackWaitsLongerForItsLoginOnceItWasGreeted) {
    PlainLink link(server.serverPort());
    Admit(link)->close();
    for (const bool isGreeted : {false, true}) {
        SCOPED_TRACE(isGreeted);
        ASSERT_TRUE(WaitFor([&] { return !link.isConnected; }));
        QTcpSocket* peer = Meet();
        ASSERT_TRUE(WaitFor([&] { return link.isConnected; }));
        if (isGreeted)
            Say(peer, ZFrame::ToFrame(u"greeting"));
        ASSERT_TRUE(!isGreeted || WaitToHear(link, "greeting"));
        Advance(isGreeted ? 59 : Deadline::Seconds - 1, 0.25);
        EXPECT_TRUE(link.isConnected);
        Advance(2, 0.25);
        EXPECT_FALSE(link.isConnected);
    }
}

TEST_F(LinkTest, AnImpossibleLengthCostsTheConnection) {
    PlainLink link(server.serverPort());
    for (const char* length : {"\xff\xff\xff\xff", "\x01\x00\x80\x00"}) {
        QTcpSocket* peer = Admit(link);
        Say(peer, ZFrame::ToFrame(u"good") + QByteArray(length, 4) + ZFrame::ToFrame(u"lost"));
        ASSERT_TRUE(WaitFor([&] { return !link.isConnected; }));
        EXPECT_THAT(link.told, ElementsAre("good", "dropped"));
    }
}

TEST_F(LinkTest, NothingOfAnOldConnectionIsHandledOnTheNew) {
    PlainLink link(server.serverPort());
    QTcpSocket* peer = Admit(link);
    link.handle = [&](const QString&) { link.Disconnect(); };
    Say(peer, ZFrame::ToFrame(u"old").repeated(20'000));
    ASSERT_TRUE(WaitFor([&] { return !link.isConnected; }));
    EXPECT_THAT(link.told, ElementsAre("old", "dropped"));

    peer = Admit(link);
    Say(peer, ZFrame::ToFrame(u"new"));
    ASSERT_TRUE(WaitFor([&] { return !link.isConnected; }));
    EXPECT_THAT(link.told, ElementsAre("new", "dropped"));
}

TEST_F(LinkTest, AServerThatIsAbsentOrNeverSpeaksIsUnreachable) {
    PlainLink silent(server.serverPort());
    Meet();
    ASSERT_TRUE(WaitFor([&] { return silent.isConnected; }));
    Advance(Deadline::Seconds + 1, 0.25);
    EXPECT_THAT(silent.told, ElementsAre("connected", "unreachable"));

    const int port = server.serverPort();
    server.close();
    PlainLink lost(port);
    ASSERT_TRUE(WaitToHear(lost, "unreachable"));
    EXPECT_EQ(lost.State(), LinkState::Ended);
}

TEST_F(LinkTest, APeerThatStopsReadingCostsTheConnectionAndNotTheMemory) {
    PlainLink link(server.serverPort());
    Admit(link)->setReadBufferSize(1);
    const QString large(100'000, u'x');
    ASSERT_TRUE(WaitFor([&] {
        link.Transmit(large);
        return !link.isConnected;
    }));
}

TEST_F(LinkTest, AFloodIsHeldBackAndLosesNothing) {
    PlainLink link(server.serverPort());
    QTcpSocket* peer = Admit(link);
    constexpr int Count = 200'000;
    Say(peer, ZFrame::ToFrame(u"flood").repeated(Count));

    int framesMeanwhile = 0;
    ASSERT_TRUE(WaitFor([&] {
        framesMeanwhile += !link.told.isEmpty();
        return link.told.size() == Count;
    }));
    EXPECT_THAT(link.told, Each(QString("flood")));
    EXPECT_GT(framesMeanwhile, 1);
}

TEST_F(LinkTest, SlowMessagesOfOneReadLetFramesPassAndKeepTheirOrder) {
    PlainLink link(server.serverPort());
    QTcpSocket* peer = Admit(link);
    QSet<qint64> frames;
    link.handle = [&](const QString&) {
        frames.insert(Time::Frame());
        // Longer than the link's turn on any machine.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    };
    QByteArray bytes;
    for (int number = 0; number < 8; ++number)
        bytes += ZFrame::ToFrame(QString::number(number));
    Say(peer, bytes);

    ASSERT_TRUE(WaitToHear(link, "7"));
    EXPECT_THAT(link.told, ElementsAre("0", "1", "2", "3", "4", "5", "6", "7"));
    EXPECT_GT(frames.size(), 1);
}

// The links are deleted while they connect, while they are sent to, and by a message of their own.
TEST_F(LinkTest, LinksMayEndAtAnyMomentOfTheirConnection) {
    QObject::connect(&server, &QTcpServer::newConnection, [&] {
        while (QTcpSocket* peer = server.nextPendingConnection()) {
            QObject::connect(peer, &QTcpSocket::readyRead, [peer] { Say(peer, peer->readAll()); });
            QObject::connect(peer, &QTcpSocket::disconnected, peer, &QObject::deleteLater);
            Say(peer, ZFrame::ToFrame(u"hello").repeated(50));
        }
    });
    std::vector<std::unique_ptr<PlainLink>> links(40);
    for (size_t turn = 0; turn < 400; ++turn) {
        std::unique_ptr<PlainLink>& link = links[turn * 7 % links.size()];
        link = std::make_unique<PlainLink>(server.serverPort());
        link->handle = [&link, turn](const QString& message) {
            if (turn % 3 == 0 && message == "echo")
                link.reset();
            else if (message == "hello")
                link->Transmit("echo");
        };
        if (turn % 5 == 0)
            Frames();
    }
    const auto isServed = [](const auto& link) { return !link || link->told.count("echo") == 50; };
    EXPECT_TRUE(WaitFor([&] { return std::ranges::all_of(links, isServed); }));
    links.clear();
    EXPECT_TRUE(WaitFor([&] { return server.findChildren<QTcpSocket*>().isEmpty(); }));
}

} // namespace
} // namespace Dravelin
