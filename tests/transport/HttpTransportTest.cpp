#include "transport/http/HttpTransport.h"

#include "localserver/https/Certificate.h"
#include "localserver/https/HttpServer.h"
#include "tests/support/core/CoreTest.h"
#include "transport/http/PinnedCertificateHandler.h"

#include <QSslServer>
#include <QTcpServer>
#include <QTcpSocket>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;
using Local::Fault;
using Local::Response;

class HttpTransportTest : public CoreTest {
public:
    HttpTransportTest() {
        server.KeepRequests();
        for (const char* verb : {"GET", "POST"})
            server.Route(verb, "echo", [](const Local::Request& request) { return Response::Bytes(request.body); });
        server.Route("GET", "large", [this](const Local::Request&) { return Response::Bytes(large); });
    }
    ~HttpTransportTest() override {
        qputenv("no_proxy", m_noProxy);
        qunsetenv("https_proxy");
    }

    static void TakeProxy(const QByteArray& address) {
        qputenv("no_proxy", "");
        qputenv("https_proxy", address);
    }

    HttpRequest Get(const QString& path, QStringList pins = {}) {
        pins += certificate.Pin();
        return {.url = server.BaseUrl() + path,
                .certificateHandler = std::make_shared<PinnedCertificateHandler>("test", pins)};
    }
    HttpRequest Post(const QString& path, const QByteArray& body) {
        HttpRequest request = Get(path);
        request.verb = "POST";
        request.body = body;
        return request;
    }
    void Redirect(const QString& path, int status, const QString& to) {
        server.SetFault(path, Fault::Answer(Response::Status(status).WithHeader("Location", to.toUtf8())));
    }

    const Local::Certificate certificate = Local::Certificate::Make();
    Local::HttpServer server{certificate};
    const QByteArray large = QByteArray("0123456789").repeated(300'000);

private:
    const QByteArray m_noProxy = qgetenv("no_proxy");
};

TEST_F(HttpTransportTest, ManyRequestsAtOnceEachGetTheirOwnAnswer) {
    std::vector<Task<HttpResponse>> running;
    for (int index = 0; index < 40; ++index)
        running.push_back(SendHttp(Post("echo", QByteArray::number(index) + '\0')));
    for (int index = 0; index < 40; ++index)
        EXPECT_EQ(Await(std::move(running[index])).body, QByteArray::number(index) + '\0');
}

TEST_F(HttpTransportTest, ARequestIsNotRepeatedWhenAReusedConnectionCloses) {
    for (const HttpRequest& request : {Post("echo", "buy"), Get("echo")}) {
        ASSERT_TRUE(Await(SendHttp(request)).IsSuccess());
        server.KeepRequests();
        server.SetFault("echo", Fault::Lost(), 1);

        EXPECT_EQ(Await(SendHttp(request)).outcome, HttpOutcome::ConnectionError);
        EXPECT_EQ(server.Requests().size(), 1);
    }
}

TEST_F(HttpTransportTest, NothingIsSentToAServerWithAnotherKey) {
    ASSERT_TRUE(Await(SendHttp(Get("echo"))).IsSuccess());
    server.KeepRequests();

    HttpRequest request = Post("echo", "secret");
    for (const QStringList& pins : {QStringList{certificate.Pin().toLower()}, QStringList{" "}}) {
        request.certificateHandler = std::make_shared<PinnedCertificateHandler>("test", pins);
        EXPECT_EQ(Await(SendHttp(request)).outcome, HttpOutcome::ConnectionError);
    }
    EXPECT_TRUE(Logged("هش دریافتی: " + certificate.Pin()));
    EXPECT_TRUE(Logged("پینی ندارد"));

    request.certificateHandler = nullptr;
    EXPECT_EQ(Await(SendHttp(request)).outcome, HttpOutcome::ConnectionError) << "no authority signed it";
    EXPECT_TRUE(server.Requests().isEmpty());
}

TEST_F(HttpTransportTest, APinnedRequestNeverGoesOutInTheClear) {
    QTcpServer plain;
    ASSERT_TRUE(plain.listen(QHostAddress::LocalHost));
    HttpRequest request = Get("");
    request.url = QString("http://127.0.0.1:%1/?password=secret").arg(plain.serverPort());

    const HttpResponse response = Await(SendHttp(request));
    EXPECT_EQ(response.outcome, HttpOutcome::ConnectionError);
    EXPECT_FALSE(response.error.contains("secret"));
    ASSERT_TRUE(WaitFor([&] { return plain.hasPendingConnections(); }));
    QTcpSocket* socket = plain.nextPendingConnection();
    ASSERT_TRUE(WaitFor([&] { return socket->state() == QAbstractSocket::UnconnectedState; }));
    EXPECT_EQ(socket->readAll(), "");
}

TEST_F(HttpTransportTest, AnAddressWithoutASchemeIsNotTakenForPlainHttp) {
    HttpRequest request = Get("echo");
    request.url.remove("https://");
    EXPECT_TRUE(Await(SendHttp(request)).IsSuccess());
}

TEST_F(HttpTransportTest, AFailureNamesItsReasonAndNoSecret) {
    const QString nowhere = "https://127.0.0.1:1/?password=secret", far = "https://far.example/?password=secret";
    for (const auto& [proxy, url, reason] : {std::tuple{"", server.BaseUrl(), "certificate"},
                                             {"", nowhere, "127.0.0.1(:| port )1"},
                                             {"http://owner:secret@127.0.0.1:2", far, "port 2|proxy"},
                                             {"strange://owner:secret@127.0.0.1:2", far, ""}}) {
        TakeProxy(proxy);
        const std::string error = Await(SendHttp({.url = url})).error.toStdString();
        EXPECT_THAT(error, testing::ContainsRegex(reason));
        EXPECT_THAT(error, testing::Not(testing::ContainsRegex("secret|[0-9] ms")));
    }
}

TEST_F(HttpTransportTest, CredentialsFollowARedirectOnlyOnTheSameHost) {
    const auto otherCertificate = Local::Certificate::Make();
    Local::HttpServer other(otherCertificate);
    other.KeepRequests();
    Redirect("near", 302, "/echo");
    Redirect("far", 307, other.BaseUrl() + "echo");
    const auto send = [&](const QString& path, const QByteArray& body = {}) {
        HttpRequest request = Get(path, {otherCertificate.Pin()});
        request.verb = body.isEmpty() ? "GET" : "POST";
        request.body = body;
        request.credentials = {{"TokenUser", "secret"}};
        return Await(SendHttp(request));
    };

    EXPECT_TRUE(send("near").IsSuccess());
    EXPECT_EQ(server.Requests("echo").value(0).Header("TokenUser"), "secret");
    EXPECT_EQ(send("far").status, 404);
    EXPECT_EQ(send("far", "password").status, 307);
    ASSERT_EQ(other.Requests().size(), 1);
    EXPECT_EQ(other.Requests()[0].Header("TokenUser"), "");
}

TEST_F(HttpTransportTest, RedirectsInACircleOrOutOfHttpsAreNotFollowed) {
    Redirect("circle", 302, "/circle");
    Redirect("down", 302, "http://127.0.0.1:1/");
    Redirect("file", 302, "file:///etc/hostname");
    for (const char* path : {"circle", "down", "file"}) {
        const HttpResponse response = Await(SendHttp(Get(path)));
        EXPECT_EQ(response.outcome, HttpOutcome::ProtocolError) << path;
        EXPECT_EQ(response.status, 302) << path;
    }
}

TEST_F(HttpTransportTest, AHeaderCannotSmuggleAnother) {
    HttpRequest request = Get("echo");
    request.credentials = {{"TokenUser", "a\r\nInjected: 1"}};
    EXPECT_FALSE(Await(SendHttp(request)).IsSuccess());
    EXPECT_TRUE(server.Requests().isEmpty());
}

TEST_F(HttpTransportTest, ABadAnswerEndsWithItsOutcome) {
    HttpRequest request = Get("large");
    request.maxBodyBytes = large.size();
    EXPECT_TRUE(Await(SendHttp(request)).body == large);

    for (const auto& [fault, outcome] : {std::pair{Fault::Endless(), HttpOutcome::TooLarge},
                                         {Fault::Answer(Response::Bytes(large + '!')), HttpOutcome::TooLarge},
                                         {Fault::CutOff(), HttpOutcome::ConnectionError},
                                         {Fault::Dropped(), HttpOutcome::ConnectionError},
                                         {Fault::Status(503), HttpOutcome::ProtocolError}}) {
        server.SetFault("large", fault, 1);
        EXPECT_EQ(Await(SendHttp(request)).outcome, outcome) << int(fault.kind);
    }
    request.maxBodyBytes = 1;
    server.SetFault("large", Fault::Status(404, "Not found"), 1);
    EXPECT_EQ(Await(SendHttp(request)).error, "HTTP status 404");

    server.SetFault("large", Fault::Late());
    request.timeout = 50ms;
    EXPECT_EQ(Await(SendHttp(request)).outcome, HttpOutcome::TimedOut);
}

/// Speaks as much HTTP/2 as it takes to answer the first request of each connection, and then falls silent, as a server
/// does for a client that has changed its network.
class FadingServer : public QSslServer {
public:
    explicit FadingServer(const Local::Certificate& certificate, bool answersFirst = true) {
        QSslConfiguration tls;
        tls.setLocalCertificate(certificate.certificate);
        tls.setPrivateKey(certificate.key);
        tls.setAllowedNextProtocols({"h2"});
        setSslConfiguration(tls);
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::pendingConnectionAvailable, this, [this, answersFirst] {
            QTcpSocket* socket = nextPendingConnection();
            socket->write(settings);
            connect(socket, &QTcpSocket::readyRead, this, [socket, answers = answersFirst]() mutable {
                // The client confirms the settings after its request.
                if (socket->peek(socket->bytesAvailable()).contains(confirmation) && std::exchange(answers, false))
                    socket->write(status200);
            });
        });
    }

private:
    static inline const QByteArray settings = QByteArray::fromHex("000000040000000000");
    static inline const QByteArray confirmation = QByteArray::fromHex("000000040100000000");
    static inline const QByteArray status200 = QByteArray::fromHex("00000101050000000188");
};

TEST_F(HttpTransportTest, ATimeOutEndsItsConnection) {
    const FadingServer fading(certificate);
    HttpRequest request = Get("");
    request.url = QString("https://127.0.0.1:%1/").arg(fading.serverPort());
    ASSERT_EQ(Await(SendHttp(request)).status, 200);
    request.timeout = 2s;
    ASSERT_EQ(Await(SendHttp(request)).outcome, HttpOutcome::TimedOut);
    const auto* first = fading.findChild<QTcpSocket*>();
    EXPECT_TRUE(WaitFor([&] { return first->state() == QAbstractSocket::UnconnectedState; }));
    request.timeout = 30s;
    EXPECT_EQ(Await(SendHttp(request)).status, 200);
}

/// A proxy that knows the way to one server.
class Tunnel : public QTcpServer {
public:
    explicit Tunnel(quint16 port) {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this, port] {
            QTcpSocket* client = nextPendingConnection();
            auto* server = new QTcpSocket(client);
            server->connectToHost(QHostAddress::LocalHost, port);
            connect(client, &QTcpSocket::readyRead, server, [=, isOpen = false]() mutable {
                const QByteArray bytes = client->readAll();
                if (std::exchange(isOpen, true))
                    server->write(bytes);
                else
                    client->write("HTTP/1.1 200 OK\r\n\r\n");
            });
            connect(server, &QTcpSocket::readyRead, client, [=] { client->write(server->readAll()); });
            connect(client, &QTcpSocket::disconnected, server, &QTcpSocket::abort);
        });
    }
};

TEST_F(HttpTransportTest, ATimeOutBehindAProxyEndsItsConnection) {
    const FadingServer silent(certificate, false);
    const Tunnel proxy(silent.serverPort());
    TakeProxy("127.0.0.1:" + QByteArray::number(proxy.serverPort()));
    HttpRequest request = Get("");
    request.url = "https://silent.example/";
    request.timeout = 2s;
    ASSERT_EQ(Await(SendHttp(request)).outcome, HttpOutcome::TimedOut);
    const auto* connection = silent.findChild<QTcpSocket*>();
    ASSERT_TRUE(connection);
    EXPECT_TRUE(WaitFor([&] { return connection->state() == QAbstractSocket::UnconnectedState; }));
}

TEST_F(HttpTransportTest, ProgressArrivesOnTheMainThreadUpToTheTotal) {
    QList<qint64> reports;
    Await(SendHttp(Get("large"), {}, [&](qint64 received, qint64 total) {
        EXPECT_TRUE(MainThread::IsCurrent());
        EXPECT_EQ(total, large.size());
        reports += received;
    }));
    ASSERT_FALSE(reports.isEmpty());
    EXPECT_TRUE(std::ranges::is_sorted(reports));
    EXPECT_EQ(reports.last(), large.size());
}

TEST_F(HttpTransportTest, ASinkTakesOnlyTheSuccessfulBodyAndMayRefuseIt) {
    Response moved = Response::Status(302).WithHeader("Location", "/large");
    moved.body = "see there";
    server.SetFault("moved", Fault::Answer(moved));
    QByteArray stored;
    HttpRequest request = Get("moved");
    request.bodySink = [&](QByteArrayView bytes) {
        stored.append(bytes);
        return true;
    };
    const HttpResponse response = Await(SendHttp(request));
    EXPECT_TRUE(response.IsSuccess());
    EXPECT_TRUE(response.body.isEmpty());
    EXPECT_TRUE(stored == large);

    request.bodySink = [](QByteArrayView) { return false; };
    EXPECT_EQ(Await(SendHttp(request)).error, "The answer could not be stored.");
}

TEST_F(HttpTransportTest, CancellingFromAnyThreadEndsOnlyThatRequest) {
    server.SetFault("echo", Fault::Late());
    const CancellationSource source;
    auto cancelled = SendHttp(Get("echo"), source.Token());
    auto kept = SendHttp(Post("echo", "kept"));
    ASSERT_TRUE(WaitFor([&] { return server.LateAnswerCount() == 2; }));

    std::jthread([&] { source.Cancel(); }).join();
    EXPECT_EQ(Await(std::move(cancelled)).outcome, HttpOutcome::Cancelled);
    server.ReleaseLateAnswers();
    EXPECT_EQ(Await(std::move(kept)).body, "kept");

    EXPECT_EQ(Await(SendHttp(Get("echo"), source.Token())).outcome, HttpOutcome::Cancelled);
    EXPECT_EQ(server.Requests().size(), 2);
}

} // namespace
} // namespace Dravelin
