// How long a player waits for the main page when each way to the servers and back takes 100 ms: after a press on "sign
// in", and from a start with a stored sign-in, whose loader alone pauses for 3 s. The client runs as a process of its
// own, in real time, and has its art already. The best of all rounds counts.

#include "app/startup/GameManager.h"
#include "app/startup/Scenes.h"
#include "app/startup/SettingsFile.h"
#include "core/Files.h"
#include "engine/scene/GameFonts.h"
#include "engine/scene/Stage.h"
#include "localserver/LocalServers.h"
#include "services/legacy/MorvaneService.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"

#include <QGuiApplication>
#include <QProcess>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>

#include <cstdio>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;

constexpr auto Latency = 100ms;
constexpr int Rounds = 5;

/// Leads to a server of this machine as if it stood far away.
class LongLine {
public:
    explicit LongLine(quint16 server) {
        m_listener.listen(QHostAddress::LocalHost);
        QObject::connect(&m_listener, &QTcpServer::newConnection, &m_listener, [this, server] {
            QTcpSocket* client = m_listener.nextPendingConnection();
            // A connection takes a way there and back itself.
            QTimer::singleShot(Latency, Qt::PreciseTimer, client, [client, server] {
                auto* onward = new QTcpSocket(client);
                onward->connectToHost(QHostAddress::LocalHost, server);
                PassOn(client, onward);
                PassOn(onward, client);
            });
        });
    }

    quint16 Port() const { return m_listener.serverPort(); }

private:
    static void PassOn(QTcpSocket* from, QTcpSocket* to) {
        const auto pass = [from, to] {
            QTimer::singleShot(Latency / 2, Qt::PreciseTimer, to, [to, bytes = from->readAll()] { to->write(bytes); });
        };
        QObject::connect(from, &QTcpSocket::readyRead, to, pass);
        QObject::connect(from, &QTcpSocket::disconnected, to, &QTcpSocket::disconnectFromHost);
        pass();
    }

    QTcpServer m_listener;
};

void WaitFor(const std::function<bool()>& condition) {
    while (!condition())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

/// Starts the client in this folder, and prints how long the player waits. Each start finds the sign-in of the last one
/// and forgets it, or has none and signs in.
int RunClient(int argc, char** argv) {
    QElapsedTimer waiting;
    waiting.start();
    const QDir folder(argv[1]);
    LoadSettingsFile(folder.filePath("settings.json"));
    SetDataFolder(folder.path());
    GameFonts::HideOthers();
    const QGuiApplication application(argc, argv);
    Stage stage(Platform::Linux());
    Dal::setFirstRun(1);
    Dal::SetLastMessageBoardIndex(std::numeric_limits<int>::max());
    ShowFirstScene(stage);
    stage.Run();

    const bool isStored = !Dal::GetTokenDB().isEmpty();
    WaitFor([] { return UIManager::instance; });
    const UIManager& ui = *UIManager::instance;
    if (!isStored) {
        WaitFor([&] { return isShown(ui.panelLogin); });
        setText(ui.txtLoginUsername, Local::AccountStore::ReadyUsername);
        setText(ui.txtLoginPassword, Local::AccountStore::ReadyPassword);
        waiting.start();
        MorvaneService::instance->DoLogin();
    }
    WaitFor([&] { return isShown(ui.PanelMain); });
    std::printf("%lld", waiting.elapsed());
    if (isStored)
        GameManager::instance->LogoutLocalOnly();
    return EXIT_SUCCESS;
}

double ClientSeconds(const QString& folder) {
    QProcess client;
    client.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    QEventLoop loop;
    QObject::connect(&client, &QProcess::finished, &loop, &QEventLoop::quit);
    client.start(QCoreApplication::applicationFilePath(), {folder});
    loop.exec();
    return client.readAll().toDouble() / 1000;
}

int Measure(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    const Ticker clock;
    const QTemporaryDir folder;
    Local::LocalServers servers;
    const LongLine line(servers.Https().Port());
    const QByteArray settings =
        WriteJson(servers.clientSettings)
            .replace(":" + QByteArray::number(servers.Https().Port()), ":" + QByteArray::number(line.Port()));
    if (!ReplaceFile(folder.filePath("settings.json"), settings))
        return EXIT_FAILURE;

    // These fetch the art.
    ClientSeconds(folder.path());
    ClientSeconds(folder.path());
    double press = 1e9;
    double start = 1e9;
    for (int round = 0; round < Rounds; ++round) {
        press = std::min(press, ClientSeconds(folder.path()));
        start = std::min(start, ClientSeconds(folder.path()));
    }
    std::printf("Press on \"sign in\" to the main page: %.2f s (goal 1.3)\n", press);
    std::printf("Start with a stored sign-in to the main page: %.2f s (goal 4)\n", start);
    return EXIT_SUCCESS;
}

} // namespace
} // namespace Dravelin

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("no_proxy", "*");
    return argc > 1 ? Dravelin::RunClient(argc, argv) : Dravelin::Measure(argc, argv);
}
