#include "transport/http/Proxy.h"

#include "tests/support/core/CoreTest.h"
#include "transport/http/HttpTransport.h"
#include "transport/link/TcpChannel.h"
#include "transport/websocket/WebSocket.h"

#include <QTcpServer>
#include <QTcpSocket>

namespace Dravelin {
namespace {

using testing::UnorderedElementsAre;

class ProxyTest : public CoreTest {
public:
    ProxyTest() {
        EXPECT_TRUE(proxy.listen(QHostAddress::LocalHost));
        QObject::connect(&proxy, &QTcpServer::newConnection, [this] {
            QTcpSocket* client = proxy.nextPendingConnection();
            QObject::connect(client, &QTcpSocket::readyRead, [this, client] {
                asked += client->readLine().trimmed();
                client->abort();
            });
        });
        // This machine's own settings have no say.
        for (const char* name :
             {"https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY", "http_proxy", "HTTP_PROXY", "DESKTOP_SESSION",
              "GNOME_DESKTOP_SESSION_ID", "XDG_CURRENT_DESKTOP", "KDE_FULL_SESSION"})
            Set(name, {});
        Set("no_proxy", "elsewhere.example .invalid");
    }
    ~ProxyTest() override {
        for (const auto& [name, value] : std::exchange(m_before, {}).asKeyValueRange())
            Set(name, value);
    }

    void Set(const QByteArray& name, const QByteArray& value) {
        if (!m_before.contains(name))
            m_before[name] = qgetenv(name);
        value.isNull() ? qunsetenv(name) : qputenv(name, value);
    }

    QTcpServer proxy;
    /// The first line of each client.
    QStringList asked;

private:
    QMap<QByteArray, QByteArray> m_before;
};

TEST_F(ProxyTest, AllOfTheGameTakesTheSameOne) {
    const QByteArray address = "127.0.0.1:" + QByteArray::number(proxy.serverPort());
    // The last is no variable of the game's, and stands for the desktop's setting: the system's library reads it, too.
    for (const char* variable : {"https_proxy", "all_proxy", "http_proxy", "HTTP_PROXY"}) {
        SCOPED_TRACE(variable);
        Set(variable, "http://" + address);
        auto request = SendHttp({.url = "https://api.example/login"});
        const auto rooms = TcpChannel::Open("rooms.example", 5000, [] {});
        const auto exempt = TcpChannel::Open("rooms.invalid", 5000, [] {});
        const auto chat = OpenWebSocket({.url = "wss://chat.example/ws"}, [](const auto&) {});
        EXPECT_TRUE(WaitFor([&] { return asked.size() >= 3; }));
        EXPECT_THAT(std::exchange(asked, {}),
                    UnorderedElementsAre("CONNECT api.example:443 HTTP/1.1", "CONNECT rooms.example:5000 HTTP/1.1",
                                         "CONNECT chat.example:443 HTTP/1.1"));
        Await(std::move(request));
        rooms->Close();
        exempt->Close();
        Set(variable, {});
    }
}

TEST_F(ProxyTest, ADesktopThatNeverAnswersCostsNoRequestAndLetsTheGameEnd) {
    constexpr std::chrono::seconds TimeOut{3};
    // The system's library reads its settings there.
    auto silent = std::make_unique<QTcpServer>();
    ASSERT_TRUE(silent->listen(QHostAddress::LocalHost));
    Set("HTTP_PROXY", QString("pac+http://127.0.0.1:%1/").arg(silent->serverPort()).toUtf8());

    // Of this machine, and not exempt.
    const QString url = QString("http://proxy.localhost:%1/").arg(proxy.serverPort());
    auto request = SendHttp({.url = url, .timeout = TimeOut});
    EXPECT_TRUE(WaitFor([&] { return silent->hasPendingConnections(); }));
    std::this_thread::sleep_for(TimeOut);
    Advance(5);
    EXPECT_EQ(Await(std::move(request)).outcome, HttpOutcome::ConnectionError);
    EXPECT_EQ(asked.value(0), "GET / HTTP/1.1");
    Detail::EndTasks();

    silent.reset();
    EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
}

TEST_F(ProxyTest, ASocksProxyIsOfVersionFiveAndLooksUpTheNames) {
    for (const char* scheme : {"socks", "socks5", "SOCKS5", "socks5h"}) {
        Set("all_proxy", scheme + QByteArray("://127.0.0.1:1080/"));
        EXPECT_EQ(FindProxy(QUrl("https://api.example/")).Result(), "socks5h://127.0.0.1:1080/");
    }
}

TEST_F(ProxyTest, NoneIsTakenToExemptHosts) {
    Set("https_proxy", "http://proxy.example:1");
    Set("no_proxy", "club.example, .team.example,*.guild.example 192.168.0.0/16,10.1.*,fe80::/10");
    for (const auto& [host, isExempt] : {std::pair{"club.example", true},
                                         {"chat.CLUB.example", true},
                                         {"club.example.", true},
                                         {"nightclub.example", false},
                                         {"team.example", true},
                                         {"chat.guild.example", true},
                                         {"guild.example", false},
                                         {"192.168.7.7", true},
                                         {"10.1.2.3", true},
                                         {"10.2.1.3", false},
                                         {"[fe80::7]", true},
                                         {"[2001:db8::7]", false},
                                         // As in a browser, without being named.
                                         {"localhost", true},
                                         {"127.0.0.1", true},
                                         {"[::1]", true}})
        EXPECT_EQ(FindProxy(QString("https://%1/").arg(host)).Result().isEmpty(), isExempt) << host;
}

} // namespace
} // namespace Dravelin
