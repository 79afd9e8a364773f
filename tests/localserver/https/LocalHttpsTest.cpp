/*
 * Checks the local HTTPS side at three depths: the certificate file on disk, the time-token
 * wrapper called as a plain function, and raw bytes sent over a TLS socket.
 */
#include "api/ApiTokenProvider.h"
#include "localserver/https/BackendClock.h"
#include "tests/support/local/LocalServersTest.h"

#include <QSslSocket>

namespace Dravelin::Local {
namespace {

using LocalHttpsTest = LocalServersTest;

TEST_F(LocalHttpsTest, TheCertificateOutlivesARestartAndOnlyItsOwnerReadsIt) {
    const QString path = dataFolder.filePath("servers/certificate.pem");
    // The first call has to write the file and the second has to read it back, since a newly made
    // certificate would give another pin.
    const QString pin = Certificate::LoadOrMake(path).Pin();
    EXPECT_EQ(Certificate::LoadOrMake(path).Pin(), pin);
    EXPECT_NE(servers->Pin(), pin);
    EXPECT_FALSE(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther));
}

TEST_F(LocalHttpsTest, ATimeTokenFromTheDevicesOwnClockIsRefused) {
    const Handler handler = WithTimeToken([](const Request&) { return Response(); });
    // An empty token, one that is no token at all, and a well-formed one made from the wrong
    // clock; the 401 comes from the wrapper, not from the inner handler.
    for (const QString& token : {QString(), QString("???"), ApiTokenProvider::GenerateToken(Time::UtcNow())})
        EXPECT_EQ(handler({.headers = {{"token", token.toLatin1()}}}).status, 401);
}

TEST_F(LocalHttpsTest, RoutesByPatternAndSurvivesRubbish) {
    Https().Route("POST", "files/{kind}/{rest...}", [](const Request& request) {
        return Response::Text(request.Value("kind") + request.Value("rest") + request.Value("Q") + request.body);
    });
    QSslSocket socket;
    socket.setPeerVerifyMode(QSslSocket::VerifyNone);
    socket.connectToHostEncrypted("127.0.0.1", Https().Port());
    // Three requests in one write. The length of 2 ends the first body at "ok", so the GET starts
    // right behind it. With kind "a", rest "b/c", q decoded to "& " and the body, the first reply
    // is "ab/c& ok".
    socket.write(
        "POST /files/a/b/c?q=%26+ HTTP/1.1\r\nContent-Length: 2\r\n\r\nokGET /files HTTP/1.1\r\n\r\nrubbish\r\n\r\n");
    // The wait ends when the server closes the connection after the rubbish, so all three replies
    // are there to read.
    ASSERT_TRUE(WaitFor([&] { return socket.state() == QAbstractSocket::UnconnectedState; }));
    EXPECT_THAT(socket.readAll().toStdString(), testing::ContainsRegex("1.1 200.*ab/c& ok.*1.1 404.*1.1 400"));
}

} // namespace
} // namespace Dravelin::Local
