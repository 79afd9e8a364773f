#include "core/Files.h"
#include "core/FreeRoutine.h"
#include "core/Log.h"
#include "core/Time.h"
#include "localserver/LocalServers.h"
#include "localserver/backend/Backend.h"
#include "localserver/rooms/GameServers.h"

#include <QCommandLineParser>

#include <iostream>

using namespace Dravelin;
using namespace Dravelin::Local;

namespace {

int Serve(const LocalServers::Options& options, const QString& clientSettingsPath, bool isStrict) {
    LocalServers servers(options);
    servers.Get<GameServers>().isStrict = isStrict;
    servers.Get<GameServers>().StartSimulation();
    const Account& administrator = servers.Accounts().Administrator();
    servers.Get<Backend>().sms.onSent = [](const QString& mobile, const QString& secret) {
        std::cout << "SMS to " << mobile.toStdString() << ": " << secret.toStdString() << std::endl;
    };
    // Whoever waits for this file may start the client as soon as it is there.
    if (!ReplaceFile(clientSettingsPath, WriteJson(servers.clientSettings, 2) + '\n'))
        throw std::runtime_error("Cannot write " + clientSettingsPath.toStdString());

    std::cout << "Backend:         " << servers.Https().BaseUrl().toStdString() << '\n'
              << "Client settings: " << clientSettingsPath.toStdString() << '\n'
              << "Ready account:   " << AccountStore::ReadyUsername << " / " << AccountStore::ReadyPassword << '\n'
              << "Administrator:   " << administrator.profile.Username.toStdString() << " / "
              << AccountStore::ReadyPassword << '\n'
              << std::flush;
    const Ticker clock(FreeRoutine::AdvanceAll);
    return QCoreApplication::exec();
}

} // namespace

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    Log::WriteToConsole();

    const QCommandLineOption dataFolder("data-dir", "Keeps the certificate, the ports and the state in <folder>.",
                                        "folder", "local-servers");
    const QCommandLineOption clientSettings(
        "client-config", "Writes the client's settings to <file>; by default client.json in the data folder.", "file");
    const QCommandLineOption port("port", "Serves HTTPS on <port>; by default on that of the last run.", "port", "0");
    const QCommandLineOption strict(
        "strict", "Has the game servers do only what docs/protocol promises, and nothing that is merely convenient.");
    QCommandLineParser parser;
    parser.setApplicationDescription("Stands in for the game's servers, on this machine only.");
    parser.addHelpOption();
    parser.addOptions({dataFolder, clientSettings, port, strict});
    parser.process(application);

    try {
        bool isPort = false;
        const LocalServers::Options options{parser.value(dataFolder), parser.value(port).toUShort(&isPort)};
        if (!isPort)
            throw std::invalid_argument("--port must be a number from 0 to 65535.");
        return Serve(options,
                     parser.isSet(clientSettings) ? parser.value(clientSettings)
                                                  : QDir(options.dataFolder).filePath("client.json"),
                     parser.isSet(strict));
    } catch (const std::exception& error) {
        std::cerr << "dravelin-servers: " << error.what() << '\n';
        return 1;
    }
}
